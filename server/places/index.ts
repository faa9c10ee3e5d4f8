/*
 * Serves what the app asks about places: a person's own presets, the places around a spot, the
 * city nearest to it, and a search by words. Queries pass through a schema first, then go to the
 * functions that work out the answer.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { PLACE_PRESETS, type PlacePresets } from '@/media/places/placeTypes';
import type { Area, House } from '../base/house';
import { read } from '../base/refusal';
import { profileSettingsOf } from '../profiles/settings';
import { nearestCity } from './cities';
import { placesAround } from './neighbourhood';

const NEARBY = 8;

/**
 * Query values arrive as text, hence the coercion to numbers. A missing or unknown language
 * becomes English instead of failing the request.
 */
const spot = z.object({
  lat: z.coerce.number().min(-90).max(90),
  lng: z.coerce.number().min(-180).max(180),
  lang: z.enum(['en', 'ar']).catch('en'),
});
/**
 * partial loosens lang as well, so it is put back with its fallback; only the position may be
 * missing.
 */
const search = spot.partial().extend({ q: z.string().max(200).default(''), lang: spot.shape.lang });

function routes(app: FastifyInstance, house: House) {
  app.get(PLACE_PRESETS, async ({ viewer }): Promise<PlacePresets> => {
    const { locationPresets } = await profileSettingsOf(house.store, viewer.id);
    return { presets: locationPresets };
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
    // Compared with undefined, because 0 is a real latitude and longitude.
    if (lat === undefined || lng === undefined) return { needsLocation: true, results: [] };
    return { needsLocation: false, results: placesAround(lat, lng, lang === 'ar', q) };
  });
}

export const places: Area = { routes };
