import { z } from 'zod';
import { formatDate, localDay, zoneDay } from '@/core/time/dates';
import { zoneOf } from '@/timeline/sleep/cityZones';
import { clock, DAY } from '../base/clock';
import { TOWNS, type Town } from './towns';

/** A rounded position further away from all towns tells nothing. */
const NEAR_KM = 80;

/** Distance over the globe in kilometres. */
export function distance(
  latitude: number,
  longitude: number,
  toLatitude: number,
  toLongitude: number,
): number {
  const radians = Math.PI / 180;
  const height = Math.sin(((toLatitude - latitude) * radians) / 2) ** 2;
  const width = Math.sin(((toLongitude - longitude) * radians) / 2) ** 2;
  const share = height + Math.cos(latitude * radians) * Math.cos(toLatitude * radians) * width;
  return 12742 * Math.asin(Math.sqrt(share));
}

export const coordinates = z.object({
  latitude: z.number().min(-90).max(90),
  longitude: z.number().min(-180).max(180),
});

export function nearestCity(latitude: number, longitude: number, inArabic = false): string | undefined {
  const [nearest] = TOWNS.map(([name, nameAr, north, east]) => ({
    name: inArabic ? nameAr : name,
    far: distance(latitude, longitude, north, east),
  })).sort((one, other) => one.far - other.far);
  return nearest.far <= NEAR_KM ? nearest.name : undefined;
}

function cityCalled(name: string | null): Town | undefined {
  const called = name?.trim().toLowerCase();
  return TOWNS.find(([city, inArabic]) => city.toLowerCase() === called || inArabic === called);
}

/** People write the city of a journey themselves, in their own language. */
const zoneIn = (name: string | null) => zoneOf(cityCalled(name)?.[0] ?? name ?? '');

/** Whether a name that came from outside can be reckoned with. */
export function isTimeZone(name: string): boolean {
  try {
    return Boolean(new Intl.DateTimeFormat('en-GB', { timeZone: name }));
  } catch {
    return false;
  }
}

/** The hour of the day in a town, unless a zone is named; the server's own where neither is known. */
export function localHour(city: string | null, now = clock.date(), timeZone = zoneIn(city)): number {
  return Number(formatDate(now, 'en-GB', { hour: '2-digit', hour12: false, timeZone }));
}

/** The date in a town, as "2027-04-12"; the server's own where the town is not known. */
export function localDate(city: string | null): string {
  const zone = zoneIn(city);
  return zone ? zoneDay(clock.now(), zone) : localDay(clock.now());
}

const CLEAR = ['Clear', 'صحو'];
const SUNNY = ['Sunny', 'مشمس'];
const SKIES = [
  CLEAR,
  SUNNY,
  ['A few clouds', 'غيوم متفرقة'],
  ['Cloudy', 'غائم'],
  ['Light breeze', 'نسيم خفيف'],
  ['Dusty', 'غبار'],
];

/** Made up, but steady for a day and plausible for the latitude and the season. */
export function weatherIn(city: string, inArabic: boolean, now = clock.date()): string {
  const latitude = cityCalled(city)?.[2] ?? 30;
  const day = Math.floor(now.getTime() / DAY);
  const chance = [...`${city}${day}`].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 9973, 7);
  const summer = -Math.cos(((now.getMonth() + 0.5) / 12) * 2 * Math.PI) * Math.sign(latitude);
  const degrees = Math.round(
    38 - Math.abs(latitude) * 0.45 + summer * (4 + Math.abs(latitude) * 0.2) + (chance % 5),
  );
  const sky = SKIES[chance % SKIES.length];
  const hour = localHour(city, now);
  // The sun is up at these hours in December, too. In the far north it is late by minutes.
  const [english, arabic] = sky === SUNNY && (hour < 9 || hour >= 15) ? CLEAR : sky;
  return inArabic ? `${degrees.toLocaleString('ar-EG')}° · ${arabic}` : `${degrees}° · ${english}`;
}
