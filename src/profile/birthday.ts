import { DAY, localDay, utcDay } from '@/core/time/dates';

type AgeUnit = 'Day' | 'Month' | 'Year';

/** How old an account is, as the counter shows it. Months have 30 days and years 365. */
export function accountAge(
  joinedAt: string,
  now: number,
): [number: string, unit: AgeUnit | `${AgeUnit}s`] | null {
  const joined = Date.parse(joinedAt);
  if (!Number.isFinite(joined)) return null;
  const days = Math.max(0, Math.floor((now - joined) / DAY));
  const [length, unit]: [number, AgeUnit] =
    days >= 365 ? [365, 'Year'] : days >= 30 ? [30, 'Month'] : [1, 'Day'];
  const count = Math.floor(days / length);
  return [String(count), count === 1 ? unit : `${unit}s`];
}

/** The first day of each sign. The year begins in Capricorn. */
const SIGNS = [
  ['01-20', 'Aquarius'],
  ['02-19', 'Pisces'],
  ['03-21', 'Aries'],
  ['04-20', 'Taurus'],
  ['05-21', 'Gemini'],
  ['06-21', 'Cancer'],
  ['07-23', 'Leo'],
  ['08-23', 'Virgo'],
  ['09-23', 'Libra'],
  ['10-23', 'Scorpio'],
  ['11-22', 'Sagittarius'],
  ['12-22', 'Capricorn'],
] as const;

type Sign = (typeof SIGNS)[number][1];
export type ZodiacKey = Lowercase<Sign>;

const signOf = (date: string) => SIGNS.findLast(([first]) => first <= date.slice(5)) ?? SIGNS[11];

function ageOn(today: string, date: string): number {
  const isAhead = today.slice(5) < date.slice(5);
  return Math.max(0, Number(today.slice(0, 4)) - Number(date.slice(0, 4)) - Number(isAhead));
}

/** The age and the sign that go with a text that begins with a date; null for a day that does not exist. */
export function birthdayDetails(
  birthDate: string,
  now: number,
): { age: number; sign: Sign; key: ZodiacKey } | null {
  const date = /^\d{4}-\d\d-\d\d/.exec(birthDate)?.[0];
  if (!date) return null;
  const [year, month, day] = date.split('-').map(Number);
  if (utcDay(Date.UTC(year, month - 1, day)) !== date) return null;
  const [, sign] = signOf(date);
  return { age: ageOn(localDay(now), date), sign, key: sign.toLowerCase() as ZodiacKey };
}

/**
 * Another date, with the same sign and age: others are shown no more of somebody's birth. It lies some days away from
 * `today`, for a phone elsewhere may have yesterday or tomorrow.
 */
export function vagueBirthDate(birthDate: string, today: string): string {
  const [first] = signOf(birthDate);
  // By the 28th, each sign has begun in its first month.
  const day = today.slice(5) > first ? first : `${first.slice(0, 3)}28`;
  const isAhead = today.slice(5) < day;
  return `${Number(today.slice(0, 4)) - ageOn(today, birthDate) - Number(isAhead)}-${day}`;
}
