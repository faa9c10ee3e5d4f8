/*
 * Checks the date helpers across locales, calendars and time zones. Zones are switched through the
 * TZ variable, and taken back before the expectations so that a failure cannot leave one behind.
 */
import { expect, test, vi } from 'vitest';
import { dateLocale, daysBetween, formatDate, localDay, startOfDay } from './dates';

const NOON = '2026-03-09T12:00:00Z';

test('formats that differ only in a value are kept apart, and what is no date is empty', () => {
  expect(formatDate(NOON, 'en-US', { month: 'long', timeZone: 'UTC' })).toBe('March');
  expect(formatDate(NOON, 'en-US', { month: 'short', timeZone: 'UTC' })).toBe('Mar');
  expect(formatDate(NOON, dateLocale(true), { month: 'long', timeZone: 'UTC' })).toBe('مارس');
  expect(formatDate('soon', 'en-US', {})).toBe('');
});

test('every date is Gregorian, whatever calendar a region has for its own', () => {
  const year = (locale: string) => formatDate(NOON, locale, { year: 'numeric' });
  expect(['fa-IR-u-nu-latn', 'th-TH'].map(year)).toEqual(['2026', '2026']);
  // With no locale named, gregorian asks the device through resolvedOptions, so this one answer
  // plays a Persian phone. It is asked only when a formatter is made, so these options must not
  // have been used without a locale before.
  vi.spyOn(Intl.DateTimeFormat.prototype, 'resolvedOptions').mockReturnValueOnce({
    locale: 'fa-IR-u-nu-latn',
  } as Intl.ResolvedDateTimeFormatOptions);
  expect(formatDate(NOON, undefined, { year: 'numeric' })).toBe('2026');
});

// All three zones share one cached formatter, as its key holds no zone; the shift to the wall
// clock alone makes the difference.
test('a journey moves the days and times that are shown', () => {
  const shown = ['Asia/Riyadh', 'Pacific/Kiritimati', 'America/Los_Angeles'].map((zone) => {
    vi.stubEnv('TZ', zone);
    const time = formatDate(NOON, 'en-GB', { day: 'numeric', hour: '2-digit', minute: '2-digit' });
    return `${time} ${localDay(Date.parse(NOON))}`;
  });
  vi.unstubAllEnvs();
  expect(shown).toEqual(['9, 15:00 2026-03-09', '10, 02:00 2026-03-10', '9, 05:00 2026-03-09']);
});

test('a day begins at midnight, also when the clocks are changed on it', () => {
  vi.stubEnv('TZ', 'Europe/Berlin');
  // On 29 March Berlin is two hours ahead at noon but one at midnight, so the day begins at 23:00
  // UTC; in October it is the reverse.
  const begins = ['2026-03-29T12:00:00Z', '2026-10-25T12:00:00Z'].map((noon) => startOfDay(Date.parse(noon)));
  vi.unstubAllEnvs();
  expect(begins).toEqual(['2026-03-28T23:00:00.000Z', '2026-10-24T22:00:00.000Z']);
});

test("days are counted by the device's midnights", () => {
  const evening = new Date(2026, 2, 8, 23, 59).getTime();
  const night = new Date(2026, 2, 9, 0, 1).getTime();
  expect([localDay(evening), localDay(night)]).toEqual(['2026-03-08', '2026-03-09']);
  // Two minutes apart, yet one midnight lies between; the next pair is almost a day apart and
  // counts 0.
  expect(daysBetween(localDay(evening), localDay(night))).toBe(1);
  expect(daysBetween(localDay(night), localDay(new Date(2026, 2, 9, 23, 59).getTime()))).toBe(0);
});
