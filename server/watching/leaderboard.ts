/*
 * Ranks people by hours watched or minutes played. The board and range decide on a subquery that
 * scores one person, and this is set into a larger query that scores everybody in scope, drops
 * those without a score and ranks the rest. The score leaves under the name that its board uses.
 */
import type { LeaderboardEntry, RankingChoices } from '@/watching/leaderboard/rankings';
import { clock, DAY } from '../base/clock';
import { type Sql, sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { shownName } from '../people/names';
import { isRankedFor } from '../people/ranked';
import { IS_FOR_OTHERS, isCountedFor } from '../timeline/access';
import { LONGEST_PLAY } from '../timeline/moments';
import { MOST_A_DAY } from './shelf';

const ROWS_SHOWN = 100;

/** The score of the person in `user`. A point is an hour watched; a game counts for as long as its post ran. */
function scoreOf(viewer: Viewer, { board, range }: RankingChoices): Sql {
  // For all time this is the start of 1970, so the same condition on the date serves both ranges.
  const since = new Date(range === 'week' ? clock.now() - 7 * DAY : 0);
  if (board === 'gaming') {
    // The test for more than 0 minutes must stay as the partial index has it: with INDEXED BY,
    // SQLite fails if it cannot use that index. The inner `min` caps each post before the sum.
    return sql`SELECT sum(min(${LONGEST_PLAY}, json_extract(details, '$.playSessionMinutes'))) FROM post INDEXED BY postPlayed
      WHERE authorId = user.id AND json_extract(details, '$.playSessionMinutes') > 0
        AND createdAt > ${since} AND deletedAt IS NULL AND rezembOf IS NULL AND ${IS_FOR_OTHERS}
        AND ${isCountedFor(viewer)}`;
  }
  // Reads the sum kept by the triggers: 150 minutes give 2.5 points.
  if (range === 'all') return sql`SELECT round(minutes / 60.0, 1) FROM watchTime WHERE userId = user.id`;
  // What was only entered this week was not watched in it.
  return sql`SELECT round(sum(minutes) / 60.0, 1) FROM (SELECT sum(minutes) AS minutes FROM viewing
    WHERE userId = user.id AND watchedAt > ${since}
    GROUP BY substr(watchedAt, 1, 10) HAVING sum(minutes) <= ${MOST_A_DAY})`;
}

type Row = LeaderboardEntry & { score: number; total: number };

/** The first hundred, and the viewer wherever they stand. Equal scores share a rank. */
export async function leaderboardFor(store: Store, viewer: Viewer, choices: RankingChoices) {
  // Scores of 5, 5 and 3 get the ranks 1, 1 and 3 but the places 1, 2 and 3, so the cut goes by
  // place. A viewer in place 250 comes as an extra last row; one without a score is missing.
  const rows = await store.all<Row>(sql`
    WITH scored AS MATERIALIZED (SELECT id, username, (${scoreOf(viewer, choices)}) AS score FROM user
        WHERE ${isRankedFor(viewer.id, choices.scope)}),
      ranked AS (SELECT id, score, count(*) OVER () AS total, rank() OVER (ORDER BY score DESC) AS rank,
        row_number() OVER (ORDER BY score DESC, username) AS place FROM scored WHERE score > 0)
    SELECT rank, score, total, user.id AS userId, ${shownName} AS name, username,
      image AS avatarUrl, profile.settings ->> 'flair' AS flair, profile.settings ->> 'flairColor' AS flairColor
    FROM ranked JOIN user USING (id) LEFT JOIN profile ON profile.userId = user.id
    WHERE place <= ${ROWS_SHOWN} OR user.id = ${viewer.id} ORDER BY place`);
  // The count is taken before the cut, so it covers everybody with a score.
  return {
    total: rows[0]?.total ?? 0,
    rows: rows.map(
      ({ score, total: _total, ...entry }): LeaderboardEntry =>
        choices.board === 'gaming' ? { ...entry, minutes: score } : { ...entry, points: score },
    ),
  };
}
