export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

/** The header that tells the server by how many minutes the device's clock is behind UTC. */
export const BEHIND_UTC_HEADER = 'X-Zemb-Behind-Utc';

const behindUtc = (time: number): number => new Date(time).getTimezoneOffset() * MINUTE;

/**
 * What the device's clock shows, as if that were UTC. Nothing else asks a date for its hours: after a journey a phone
 * would answer with those of home.
 */
export const wallClock = (time: number): number => time - behindUtc(time);

const writers = new Map<string, Intl.DateTimeFormat>();

/** What a date shows of itself. The styles are left out: phones may not know them, and write the bare date instead. */
export type DateParts = Intl.DateTimeFormatOptions & { dateStyle?: never; timeStyle?: never };

/** Day and time of what is some while ago. */
export const MOMENT = {
  ...{ day: 'numeric', month: 'short', year: 'numeric' },
  ...{ hour: 'numeric', minute: '2-digit' },
} as const satisfies DateParts;

/**
 * The locale with the calendar of all other dates in the app. Most phones of Saudi Arabia, English ones too, would write
 * those of the Hijri calendar here.
 */
function gregorian(locale = new Intl.DateTimeFormat().resolvedOptions().locale): string {
  if (locale.includes('-ca-')) return locale;
  const [tag, extension] = locale.split('-u-');
  return [tag, 'u-ca-gregory', extension].filter(Boolean).join('-');
}

/**
 * A date or time in words, in the device's locale when none is named; empty for what is no date. Each formatter is
 * made once: making one costs as much as drawing a row. It would keep the zone of its making, so without a named zone
 * it writes the device's wall clock as if that were UTC.
 */
export function formatDate(
  time: number | string | Date,
  locale: string | undefined,
  options: DateParts,
): string {
  const date = new Date(time);
  if (Number.isNaN(date.getTime())) return '';
  const shown = options.timeZone ? date : new Date(wallClock(date.getTime()));
  const key = `${locale} ${JSON.stringify(options)}`;
  let writer = writers.get(key);
  if (!writer) {
    writer = new Intl.DateTimeFormat(gregorian(locale), { ...options, timeZone: options.timeZone ?? 'UTC' });
    writers.set(key, writer);
  }
  return writer.format(shown);
}

/** The reader's locale for dates. */
export const dateLocale = (ar: boolean): string => (ar ? 'ar-SA' : 'en-US');

/** The day in UTC, as "2026-03-09". */
export const utcDay = (time: number): string => new Date(time).toISOString().slice(0, 10);

/** The day on the device's calendar, as "2026-03-09". */
export const localDay = (time: number): string => utcDay(wallClock(time));

/** When that day began. It is another moment in another zone, too. */
export function startOfDay(time: number): string {
  const midnight = Date.parse(localDay(time));
  // By then the clocks may not have been changed yet.
  return new Date(midnight + behindUtc(midnight + behindUtc(time))).toISOString();
}

/** The day on the calendar of a time zone. Swedes write it like we do. */
export const zoneDay = (time: number, timeZone: string): string =>
  formatDate(time, 'sv-SE', { timeZone, year: 'numeric', month: '2-digit', day: '2-digit' });

/** From one day, as "2026-03-09", to a later one: 0 for the same, 1 for the next. */
export const daysBetween = (earlier: string, later: string): number =>
  (Date.parse(later) - Date.parse(earlier)) / DAY;
