export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

const writers = new Map<string, Intl.DateTimeFormat>();

/**
 * A date or time in words, in the device's locale when none is named; empty for what is no date. Each formatter is
 * made once: making one costs as much as drawing a row.
 */
export function formatDate(
  time: number | string | Date,
  locale: string | undefined,
  options: Intl.DateTimeFormatOptions,
): string {
  const date = new Date(time);
  if (Number.isNaN(date.getTime())) return '';
  const key = `${locale} ${JSON.stringify(options)}`;
  let writer = writers.get(key);
  if (!writer) {
    writer = new Intl.DateTimeFormat(locale, options);
    writers.set(key, writer);
  }
  return writer.format(date);
}

/** The reader's locale for dates. Some devices count "ar-SA" by the Hijri calendar unless they are told. */
export const dateLocale = (ar: boolean): string => (ar ? 'ar-SA-u-ca-gregory' : 'en-US');

/** The day in UTC, as "2026-03-09". */
export const utcDay = (time: number): string => new Date(time).toISOString().slice(0, 10);

/** The day on the device's calendar, as "2026-03-09". */
export const localDay = (time: number): string => utcDay(time - new Date(time).getTimezoneOffset() * MINUTE);

/** From one day, as "2026-03-09", to a later one: 0 for the same, 1 for the next. */
export const daysBetween = (earlier: string, later: string): number =>
  (Date.parse(later) - Date.parse(earlier)) / DAY;
