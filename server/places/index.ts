import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { Area, House } from '../base/house';
import { read } from '../base/refusal';
import { sql } from '../base/sql';
import { fits } from '../timeline/searchText';
import { distance, nearestCity } from './cities';

/** Places to check in at. Every neighbourhood of the world has the same dozen, each at its own corner. */
const PLACES: [en: string, ar: string, detail: [en: string, ar: string]][] = [
  ['Palm Café', 'مقهى النخلة', ['Café', 'مقهى']],
  ['Corner Bakery', 'مخبز الزاوية', ['Bakery', 'مخبز']],
  ['Old Market', 'السوق القديم', ['Market', 'سوق']],
  ['Hilltop Park', 'حديقة التل', ['Park', 'حديقة']],
  ['Blue Door Books', 'مكتبة الباب الأزرق', ['Bookshop', 'مكتبة']],
  ['Lantern Cinema', 'سينما الفانوس', ['Cinema', 'سينما']],
  ['Museum of Maps', 'متحف الخرائط', ['Museum', 'متحف']],
  ['North Stadium', 'ملعب الشمال', ['Stadium', 'ملعب']],
  ['Seven Lamps', 'سبعة قناديل', ['Restaurant', 'مطعم']],
  ['Iron & Oak', 'حديد وبلوط', ['Gym', 'نادي رياضي']],
  ['Quiet Library', 'المكتبة الهادئة', ['Library', 'مكتبة عامة']],
  ['Night Garden', 'حديقة الليل', ['Garden', 'حديقة']],
];

const BLOCK = 0.02;
const NEARBY = 8;

const spot = z.object({
  lat: z.coerce.number().min(-90).max(90),
  lng: z.coerce.number().min(-180).max(180),
  lang: z.enum(['en', 'ar']).catch('en'),
});
const search = spot.partial().extend({ q: z.string().max(200).default(''), lang: spot.shape.lang });

function placesAround(latitude: number, longitude: number, lang: 'en' | 'ar') {
  const language = lang === 'ar' ? 1 : 0;
  const [south, west] = [latitude, longitude].map((degrees) => Math.floor(degrees / BLOCK) * BLOCK);
  return PLACES.map(([en, ar, detail], index) => {
    const lat = south + BLOCK * (((index * 5 + 2) % 12) / 12);
    const lng = west + BLOCK * (((index * 7 + 4) % 12) / 12);
    return {
      id: `${lat.toFixed(5)}_${lng.toFixed(5)}`,
      name: [en, ar][language],
      detail: detail[language],
      lat,
      lng,
      distance: Math.round(distance(latitude, longitude, lat, lng) * 1000),
    };
  }).sort((one, other) => one.distance - other.distance);
}

function routes(app: FastifyInstance, house: House) {
  // The tiles carry the names under which somebody last checked in at home, at work and at the gym.
  app.get('/api/mobile/compose/place-presets', async (request) => {
    const { id } = request.viewer;
    const named = await house.store.all<{ key: string; name: string }>(
      sql`SELECT json_extract(details, '$.place.presetKey') AS key, json_extract(details, '$.location') AS name
        FROM post WHERE authorId = ${id} AND key IS NOT NULL ORDER BY createdAt`,
    );
    return { presets: Object.fromEntries(named.map(({ key, name }) => [key, name])) };
  });

  app.get('/api/places-nearby', async (request) => {
    const { lat, lng, lang } = read(spot, request.query);
    return { results: placesAround(lat, lng, lang).slice(0, NEARBY) };
  });

  app.get('/api/reverse-geocode', async (request) => {
    const { lat, lng, lang } = read(spot, request.query);
    return { place: nearestCity(lat, lng, lang === 'ar') ?? '' };
  });

  app.get('/api/place-search', async (request) => {
    const { q, lat, lng, lang } = read(search, request.query);
    if (lat === undefined || lng === undefined) return { needsLocation: true, results: [] };
    const results = placesAround(lat, lng, lang).filter(({ name, detail }) => fits(q, name, detail));
    return { needsLocation: false, results };
  });
}

export const places: Area = { routes };
