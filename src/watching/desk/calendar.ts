/** The arithmetic of the release calendar, all in UTC. A day is a text such as "2026-03-09". */

import { dotted } from '@/core/dotted';
import { type DateParts, dateLocale, formatDate, utcDay } from '@/core/time/dates';
import type { TitleId, TitleKind } from '../title/titleDocument';
import { episodeLine } from '../words';
import type { Month, ReleaseEntry } from './watchDesk';

export interface PickerOption {
  label: string;
  value: number;
  disabled: boolean;
}

export interface WatchInviteItem {
  title: string;
  subtitle: string;
  kind: TitleKind;
  id: TitleId;
}

export function monthOf(day: string): Month {
  const [year, month] = day.split('-').map(Number);
  return { year, month };
}

/** The month that somebody chose, until it has passed. */
export const monthToShow = (chosen: Month | null, now: Month): Month =>
  chosen && chosen.year * 12 + chosen.month > now.year * 12 + now.month ? chosen : now;

const dayIn = ({ year, month }: Month, day: number) => utcDay(Date.UTC(year, month - 1, day));

/** From noon, so that no device's clock tips it into another day. */
export const dayInWords = (day: string, ar: boolean, options: DateParts) =>
  formatDate(`${day}T12:00:00Z`, dateLocale(ar), { ...options, timeZone: 'UTC' });

export const monthName = (month: Month, ar: boolean) => dayInWords(dayIn(month, 1), ar, { month: 'long' });

export const monthOptions = (year: number, now: Month, loading: boolean, ar: boolean): PickerOption[] =>
  Array.from({ length: 12 }, (_, index) => ({
    label: monthName({ year, month: index + 1 }, ar),
    value: index + 1,
    disabled: loading || year * 12 + index < now.year * 12 + now.month - 1,
  }));

export const yearOptions = (now: Month, loading: boolean): PickerOption[] =>
  [0, 1, 2].map((ahead) => ({ label: String(now.year + ahead), value: now.year + ahead, disabled: loading }));

/** Another year keeps the month, unless that lies in the past. */
export const monthKeptIn = (year: number, month: number, now: Month) =>
  Math.max(month, year === now.year ? now.month : 1);

/** The days in their order, each with its releases in theirs. */
export function releasesByDay(items: ReleaseEntry[]): Map<string, ReleaseEntry[]> {
  const dayOf = ({ date }: ReleaseEntry) => date.slice(0, 10);
  const days = [...new Set(items.map(dayOf))].sort();
  return new Map(days.map((day) => [day, items.filter((item) => dayOf(item) === day)]));
}

/** Today, and the days on which something comes out. */
export function chipDays(shown: Month, releases: Map<string, unknown>, today: string): string[] {
  const length = new Date(Date.UTC(shown.year, shown.month, 0)).getUTCDate();
  return Array.from({ length }, (_, index) => dayIn(shown, index + 1)).filter(
    (day) => day === today || releases.has(day),
  );
}

/** Where a month opens: at today, or else at the next day that has something. */
export const dayToOpenAt = (days: string[], today: string) => days.find((day) => day >= today);

export const dayLabel = (day: string, today: string) =>
  day < today ? 'Released' : day === today ? 'Today' : 'Upcoming';

export const releaseLine = (release: ReleaseEntry) =>
  release.kind === 'movie' ? 'Film' : episodeLine(release);

export const inviteItem = (release: ReleaseEntry): WatchInviteItem => ({
  title: release.title,
  subtitle: releaseLine({ ...release, episodeName: '' }),
  kind: release.kind === 'movie' ? 'movie' : 'show',
  id: release.movieId ?? release.showId ?? 0,
});

export const inviteText = ({ title, subtitle, kind, id }: WatchInviteItem, site: string) =>
  `🎬 Watch tonight? ${dotted(title, subtitle)}\n${site}/${kind}/${id}`;
