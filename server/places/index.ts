import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { Area, House } from '../base/house';
import { read } from '../base/refusal';
import { sql } from '../base/sql';
import { profileSettingsOf } from '../profiles/settings';
import { nearestCity } from './cities';
import { placesAround } from './neighbourhood';

const NEARBY = 8;

const spot = z.object({
  lat: z.coerce.number().min(-90).max(90),
  lng: z.coerce.number().min(-180).max(180),
  lang: z.enum(['en', 'ar']).catch('en'),
});
const search = spot.partial().extend({ q: z.string().max(200).default(''), lang: spot.shape.lang });

function routes(app: FastifyInstance, house: House) {
  // The tiles carry the names that somebody has saved, else those under which they last checked in there.
  app.get('/api/mobile/compose/place-presets', async (request) => {
    const { id } = request.viewer;
    const named = await house.store.all<{ key: string; name: string }>(
      sql`SELECT json_extract(details, '$.place.presetKey') AS key, json_extract(details, '$.location') AS name
        FROM post WHERE authorId = ${id} AND key IS NOT NULL ORDER BY createdAt`,
    );
    const saved = Object.entries((await profileSettingsOf(house.store, id)).locationPresets).filter(
      ([, name]) => name,
    );
    return { presets: Object.fromEntries([...named.map(({ key, name }) => [key, name]), ...saved]) };
  });

  app.get('/api/places-nearby', async (request) => {
    const { lat, lng, lang } = read(spot, request.query);
    return { results: placesAround(lat, lng, lang === 'ar').slice(0, NEARBY) };
  });

  app.get('/api/reverse-geocode', async (request) => {
    const { lat, lng, lang } = read(spot, request.query);
    return { place: nearestCity(lat, lng, lang === 'ar') ?? '' };
  });

  app.get('/api/place-search', async (request) => {
    const { q, lat, lng, lang } = read(search, request.query);
    if (lat === undefined || lng === undefined) return { needsLocation: true, results: [] };
    return { needsLocation: false, results: placesAround(lat, lng, lang === 'ar', q) };
  });
}

export const places: Area = { routes };
