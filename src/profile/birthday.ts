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

/** The first day of each sign, as month × 100 + day. The year begins in Capricorn. */
const SIGNS = [
  [120, 'Aquarius'],
  [219, 'Pisces'],
  [321, 'Aries'],
  [420, 'Taurus'],
  [521, 'Gemini'],
  [621, 'Cancer'],
  [723, 'Leo'],
  [823, 'Virgo'],
  [923, 'Libra'],
  [1023, 'Scorpio'],
  [1122, 'Sagittarius'],
  [1222, 'Capricorn'],
] as const;

type Sign = (typeof SIGNS)[number][1];
export type ZodiacKey = Lowercase<Sign>;

/** The age and the sign that go with a text that begins with a date; null for a day that does not exist. */
export function birthdayDetails(
  birthDate: string,
  now: number,
): { age: number; sign: Sign; key: ZodiacKey } | null {
  const date = /^\d{4}-\d\d-\d\d/.exec(birthDate)?.[0];
  if (!date) return null;
  const [year, month, day] = date.split('-').map(Number);
  if (utcDay(Date.UTC(year, month - 1, day)) !== date) return null;
  const birthday = month * 100 + day;
  const today = localDay(now);
  const isAhead = today.slice(5) < date.slice(5);
  const sign = SIGNS.findLast(([first]) => first <= birthday)?.[1] ?? 'Capricorn';
  return {
    age: Math.max(0, Number(today.slice(0, 4)) - year - Number(isAhead)),
    sign,
    key: sign.toLowerCase() as ZodiacKey,
  };
}
