import { utcDay } from '@/core/time/dates';
import type { WrappedSummary } from '@/watching/leaderboard/wrappedDeck';
import { clock, DAY } from '../base/clock';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { leaderboardFor } from './leaderboard';
import { genreCounts } from './lists';
import { shelfOf } from './shelf';

interface WatchDay {
  day: string;
  episodes: number;
  movies: number;
}

/** Days in a row up to today; a streak stands until a whole day has passed without anything. */
function streakOf(days: WatchDay[]): number {
  const watchedOn = new Set(days.map(({ day }) => day));
  const last = watchedOn.has(utcDay(clock.now())) ? clock.now() : clock.now() - DAY;
  let streak = 0;
  while (watchedOn.has(utcDay(last - streak * DAY))) streak++;
  return streak;
}

export async function wrappedFor(store: Store, viewer: Viewer): Promise<WrappedSummary> {
  const shelf = await shelfOf(store, viewer.id);
  const days = await store.all<WatchDay>(sql`SELECT substr(watchedAt, 1, 10) AS day,
      sum(kind = 'show') AS episodes, sum(kind = 'movie') AS movies
    FROM viewing WHERE userId = ${viewer.id} GROUP BY day`);
  const { rows, total } = await leaderboardFor(store, viewer.id, {
    board: 'watching',
    range: 'all',
    scope: 'global',
  });
  const own = rows.find(({ userId }) => userId === viewer.id);
  const sum = (what: 'episodes' | 'movies') => days.reduce((count, day) => count + day[what], 0);
  return {
    name: viewer.displayName || viewer.name,
    stats: {
      hours: own?.points ?? 0,
      episodes: sum('episodes'),
      movies: sum('movies'),
      seriesCompleted: shelf.filter(({ status }) => status === 'completed').length,
      genres: genreCounts(shelf),
      streak: streakOf(days),
      maxPerDay: Math.max(0, ...days.map(({ episodes }) => episodes)),
    },
    rank: own?.rank ?? 0,
    totalRanked: total,
    exportUnlocked: days.length > 0,
  };
}
