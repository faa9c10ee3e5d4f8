/*
 * Condenses all viewings of one person into the figures of their summary. Viewings are grouped by
 * time, then gathered into days at home, which give the streak, the busiest day and whether the
 * export is open. Hours and rank are taken from the leaderboard instead of being added up here, so
 * both places show the same; the shelf supplies genres and completed series.
 */
import { utcDay } from '@/core/time/dates';
import type { WrappedSummary } from '@/watching/leaderboard/wrappedDeck';
import { DAY } from '../base/clock';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { leaderboardFor } from './leaderboard';
import { genreCounts } from './lists';
import { dayAtHome, MOST_A_DAY, shelfOf } from './shelf';

interface Watched {
  time: string;
  day: string | null;
  minutes: number;
  episodes: number;
  movies: number;
}

const dayBefore = (day: string) => utcDay(Date.parse(day) - DAY);

/** Days in a row up to today; a streak stands until a whole day has passed without anything. */
function streakOf(days: Map<string, unknown>, today: string): number {
  let streak = 0;
  // Nothing today but something on the two days before gives 2; if yesterday is empty as well, the
  // count is 0.
  for (let day = days.has(today) ? today : dayBefore(today); days.has(day); day = dayBefore(day)) streak++;
  return streak;
}

export async function wrappedFor(store: Store, viewer: Viewer): Promise<WrappedSummary> {
  const shelf = await shelfOf(store, viewer.id);
  const watched = await store.all<Watched>(sql`SELECT watchedAt AS time, day, sum(minutes) AS minutes,
      sum(kind = 'show') AS episodes, sum(kind = 'movie') AS movies
    FROM viewing WHERE userId = ${viewer.id} GROUP BY time, day`);
  /** What was watched on each day, as the days were at home. */
  const days = new Map<string, { minutes: number; episodes: number }>();
  for (const { time, day: noted, minutes, episodes } of watched) {
    // A day noted with the viewing wins, so a later move does not shift it. Without one, the
    // present home decides.
    const day = noted ?? dayAtHome(viewer, Date.parse(time));
    const before = days.get(day) ?? { minutes: 0, episodes: 0 };
    days.set(day, { minutes: before.minutes + minutes, episodes: before.episodes + episodes });
  }
  // Overfull days are left out of `maxPerDay` alone; they remain in `days` and keep the streak
  // going.
  const lived = [...days.values()].filter(({ minutes }) => minutes <= MOST_A_DAY);
  const { rows, total } = await leaderboardFor(store, viewer, {
    board: 'watching',
    range: 'all',
    scope: 'global',
  });
  // Without a row on the board, hours and rank are both 0.
  const own = rows.find(({ userId }) => userId === viewer.id);
  const sum = (what: 'episodes' | 'movies') => watched.reduce((count, each) => count + each[what], 0);
  return {
    name: viewer.displayName || viewer.name,
    stats: {
      hours: own?.points ?? 0,
      episodes: sum('episodes'),
      movies: sum('movies'),
      seriesCompleted: shelf.filter(({ status }) => status === 'completed').length,
      genres: genreCounts(shelf),
      streak: streakOf(days, dayAtHome(viewer)),
      maxPerDay: Math.max(0, ...lived.map(({ episodes }) => episodes)),
    },
    rank: own?.rank ?? 0,
    totalRanked: total,
    exportUnlocked: days.size > 0,
  };
}
