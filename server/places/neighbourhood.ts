/*
 * Makes up places around any spot on the globe from one fixed list. The spot is rounded down to
 * the corner of its block, and each row that fits the query gets a position in that block worked
 * out from its index. Nothing is stored or random, so the same block gives the same places every
 * time, and only their distances depend on the exact spot.
 */
import type { PlaceSuggestion } from '@/media/places/placeTypes';
import { fits } from '../timeline/searchText';
import { distance } from './cities';

/**
 * The first two fields are also what namesOf returns, by position. The last holds words that are
 * searched but not shown.
 */
type Line = [en: string, ar: string, kindEn: string, kindAr: string, otherWords: string];

/** Places to check in at. Every neighbourhood of the world has the same ones, each at its own corner. */
const PLACES: Line[] = [
  ['Palm Café', 'مقهى النخلة', 'Café', 'مقهى', 'coffee tea قهوة كافيه كوفي'],
  ['Corner Bakery', 'مخبز الزاوية', 'Bakery', 'مخبز', 'bread breakfast فطور'],
  ['Old Market', 'السوق القديم', 'Market', 'سوق', 'souq shopping'],
  ['Hilltop Park', 'حديقة التل', 'Park', 'حديقة', 'walk ممشى منتزه'],
  ['Blue Door Books', 'مكتبة الباب الأزرق', 'Bookshop', 'مكتبة', 'bookstore كتب'],
  ['Lantern Cinema', 'سينما الفانوس', 'Cinema', 'سينما', 'movies theater theatre أفلام'],
  ['Museum of Maps', 'متحف الخرائط', 'Museum', 'متحف', 'art gallery معرض'],
  ['North Stadium', 'ملعب الشمال', 'Stadium', 'ملعب', 'football soccer padel كورة بادل'],
  ['Seven Lamps', 'سبعة قناديل', 'Restaurant', 'مطعم', 'food lunch dinner غداء عشاء أكل'],
  ['Iron & Oak', 'حديد وبلوط', 'Gym', 'نادي رياضي', 'fitness club pool جيم مسبح'],
  ['Quiet Library', 'المكتبة الهادئة', 'Library', 'مكتبة عامة', 'study'],
  ['Night Garden', 'حديقة الليل', 'Garden', 'حديقة', 'park'],
  ['Cardamom Roasters', 'محمصة الهيل', 'Café', 'مقهى', 'coffee قهوة كافيه كوفي'],
  ['Two Ovens Pizza', 'بيتزا الفرنين', 'Restaurant', 'مطعم', 'food italian أكل'],
  ['Ember Burger', 'برجر الجمرة', 'Restaurant', 'مطعم', 'food grill برغر مشويات أكل'],
  ['Uncle’s Shawarma', 'شاورما العم', 'Restaurant', 'مطعم', 'food kabsa كبسة أكل'],
  ['Snow Spoon', 'ملعقة الثلج', 'Desserts', 'حلويات', 'ice cream juice آيس كريم عصير'],
  ['Four Winds Mall', 'مول الرياح الأربع', 'Shopping centre', 'مركز تسوق', 'center مجمع'],
  ['Green Basket', 'السلة الخضراء', 'Supermarket', 'سوبرماركت', 'grocery store بقالة'],
  ['Courtyard Mosque', 'جامع الفناء', 'Mosque', 'مسجد', 'prayer صلاة'],
  ['Wellspring Hospital', 'مستشفى الينبوع', 'Hospital', 'مستشفى', 'clinic doctor pharmacy عيادة صيدلية'],
  ['Compass University', 'جامعة البوصلة', 'University', 'جامعة', 'college campus كلية'],
  ['Little Palms School', 'مدرسة الفسائل', 'School', 'مدرسة', ''],
  ['Caravan Hotel', 'فندق القافلة', 'Hotel', 'فندق', 'resort منتجع'],
  ['Falcon Airport', 'مطار الشاهين', 'Airport', 'مطار', 'flight travel سفر'],
  ['Clock Station', 'محطة الساعة', 'Station', 'محطة', 'train metro bus قطار مترو'],
  ['Shell Beach', 'شاطئ الصدف', 'Beach', 'شاطئ', 'sea corniche بحر كورنيش'],
  ['Sundial Tower', 'برج المزولة', 'Offices', 'مكاتب', 'work عمل مكتب'],
  ['Silver Comb', 'المشط الفضي', 'Salon', 'صالون', 'barber spa حلاق'],
];

/** What a place is called in either language. One that somebody has named has that name alone. */
export const namesOf = (name: string): string[] =>
  PLACES.find(([en, ar]) => name === en || name === ar)?.slice(0, 2) ?? [name];

/** The side of a neighbourhood, in degrees. */
const BLOCK = 0.02;

/** The places around a spot that fit a search in either language, nearest first. */
export function placesAround(
  latitude: number,
  longitude: number,
  arabic: boolean,
  query = '',
): PlaceSuggestion[] {
  // Math.floor rounds towards the south and west on both sides of zero: 24.71 goes to 24.70, and
  // -0.01 to -0.02.
  const [south, west] = [latitude, longitude].map((degrees) => Math.floor(degrees / BLOCK) * BLOCK);
  // The remainder keeps the offset from 0 up to, but not including, one block. It depends on the
  // length of PLACES, so adding or removing a row moves the others and changes their ids.
  const corner = (step: number) => (BLOCK * (step % PLACES.length)) / PLACES.length;
  return PLACES.flatMap((line, index) => {
    // Rows are left out here and not by a filter beforehand, so that index stays the row's own and
    // a place keeps its position whatever the query is.
    if (!fits(query, ...line)) return [];
    const [en, ar, kindEn, kindAr] = line;
    // With 29 rows, the factors 5 and 7 give every row its own latitude and its own longitude. The
    // first row has steps 2 and 4, which is about 0.00138 and 0.00276 degrees from the corner.
    const lat = south + corner(index * 5 + 2);
    const lng = west + corner(index * 7 + 4);
    // The id comes from the position alone, so it is the same in both languages. Five decimals are
    // enough to tell apart steps of about 0.00069 degrees. The distance is turned from kilometres
    // into whole metres.
    return {
      id: `${lat.toFixed(5)}_${lng.toFixed(5)}`,
      name: arabic ? ar : en,
      detail: arabic ? kindAr : kindEn,
      lat,
      lng,
      distance: Math.round(distance(latitude, longitude, lat, lng) * 1000),
    };
  }).sort((one, other) => one.distance - other.distance);
}
