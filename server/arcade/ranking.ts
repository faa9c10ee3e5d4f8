// Solo games rank by the best score at each difficulty, table games by online wins.
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import {
  ARCADE_GAMES,
  type ArcadeGame,
  isArcadeGame,
  SOLO_GAMES,
  type SoloGame,
} from '@/android/arcade/catalogue';
import { DIFFICULTIES, type Difficulty } from '@/android/arcade/difficulty';
import type { ArcadeLeaderboard, ArcadeLeaderboardEntry } from '@/android/arcade/rewards/leaderboard';
import { highestScore } from '@/android/arcade/solo/ceilings';
import type { SentShare } from '@/android/arcade/solo/host/recordsStore';
import type { ScoreSubmission } from '@/android/arcade/solo/host/results';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import { shownName } from '../people/names';
import { isRankedFor } from '../people/ranked';

/**
 * One row for each person on each board. The primary key starts with the board, so finding all
 * rows of one person, as the cascade from a deleted user must, needs the index on userId.
 */
export const tables = `
  CREATE TABLE arcadeScore (
    board TEXT NOT NULL,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    score INTEGER NOT NULL,
    reachedAt INTEGER NOT NULL,
    PRIMARY KEY (board, userId)
  ) WITHOUT ROWID;
  CREATE INDEX scoresOfPerson ON arcadeScore (userId);
`;

const SHOWN = 50;
/**
 * A table game has a single board under its bare name, whatever difficulty was asked for; a solo
 * game has one for each difficulty, as `game/hard` would be. `addWins` writes the bare name
 * without coming through here, so the two must stay in step.
 */
const boardOf = (game: string, difficulty: Difficulty) =>
  isArcadeGame(game) ? game : `${game}/${difficulty}`;

export async function addWins(store: Store, userId: string, game: ArcadeGame, wins = 1): Promise<void> {
  // Selecting from user makes this do nothing for an id that has no user, where plain VALUES would
  // break the foreign key. With 4 wins stored and 1 more, the row holds 5, and its time moves on
  // to when the fifth came.
  await store.run(sql`INSERT INTO arcadeScore (board, userId, score, reachedAt)
    SELECT ${game}, id, ${wins}, ${clock.now()} FROM user WHERE id = ${userId}
    ON CONFLICT DO UPDATE SET score = score + excluded.score, reachedAt = excluded.reachedAt`);
}

interface SoloResult {
  game: SoloGame;
  difficulty: Difficulty;
  score: number;
}

/** Answers the best score so far. */
export async function keepBest(store: Store, userId: string, { game, difficulty, score }: SoloResult) {
  // Both assignments see the row as it was before the update, so the time is still compared with
  // the old score. With 120 stored, a 90 leaves score and time alone and 120 comes back; another
  // 120 keeps the earlier time, which decides between equals.
  const best = await store.get<{
    score: number;
  }>(sql`INSERT INTO arcadeScore (board, userId, score, reachedAt)
    VALUES (${boardOf(game, difficulty)}, ${userId}, ${score}, ${clock.now()})
    ON CONFLICT DO UPDATE
    SET score = max(score, excluded.score), reachedAt = iif(excluded.score > score, excluded.reachedAt, reachedAt)
    RETURNING score`);
  // The conflict branch updates even when nothing improves, so RETURNING yields a row either way.
  return best!.score;
}

const question = z.object({
  game: z.enum([...ARCADE_GAMES, ...SOLO_GAMES]),
  difficulty: z.enum(DIFFICULTIES).default('normal'),
  scope: z.enum(['friends', 'global']).default('friends'),
});

const soloGame = z.object({ game: z.enum(SOLO_GAMES), difficulty: z.enum(DIFFICULTIES) });
/**
 * The minimum is checked before rounding down: 0.9 is refused, 1.7 is kept as 1.
 */
const soloResult = schemaOf<ScoreSubmission>()(
  soloGame.extend({
    score: z.number().min(1).transform(Math.floor),
    durationSec: z.number(),
    // A finished game of this phone, won or not: of that this server keeps no statistics.
    recordSession: z.boolean().optional(),
    won: z.boolean().optional(),
    platform: z.string().optional(),
  }),
);

const share = schemaOf<SentShare>()(
  soloGame.extend({
    event: z.literal('flex_share'),
    score: z.number().optional(),
    platform: z.string().optional(),
  }),
);

export function routes(app: FastifyInstance, { store }: House) {
  app.get('/api/mobile/arcade/leaderboard', async ({ viewer, query }): Promise<ArcadeLeaderboard> => {
    // The difficulty matters for solo games alone, since `boardOf` drops it for the others.
    const { game, difficulty, scope } = read(question, query);
    // Of two equal scores, the one that was reached first stands higher.
    const rows = await store.all<ArcadeLeaderboardEntry>(sql`SELECT * FROM (
        SELECT userId, row_number() OVER (ORDER BY score DESC, reachedAt) AS rank,
          ${shownName} AS name, image AS avatarUrl, score
        FROM arcadeScore JOIN user ON user.id = userId
        WHERE board = ${boardOf(game, difficulty)} AND ${isRankedFor(viewer.id, scope)})
      WHERE rank <= ${SHOWN} OR userId = ${viewer.id} ORDER BY rank`);
    // Ranks are counted inside the subquery, before the outer filter, so the viewer's is their
    // true place even far down. Somebody ranked 73rd comes as a 51st row, which the slice below
    // takes off the list again.
    const mine = rows.find(({ userId }) => userId === viewer.id);
    // A rank and a best of 0 mean that the viewer has no row on this board; real ranks start at 1.
    return { entries: rows.slice(0, SHOWN), myRank: mine?.rank ?? 0, myBest: mine?.score ?? 0 };
  });

  // Scores are the phone's word. They earn nothing, and one beyond the game's reach is not taken.
  app.post('/api/mobile/arcade/leaderboard', async ({ viewer, body }) => {
    const result = read(soloResult, body);
    // The score is already rounded down here, and one that equals the ceiling is still taken.
    if (result.score > highestScore(result.game, result.difficulty, result.durationSec)) {
      throw new Refusal(422, 'Nobody can reach this score in that time.');
    }
    return { myBest: await keepBest(store, viewer.id, result) };
  });

  // The app tells when a score card was shared.
  app.post('/api/mobile/arcade/session', async ({ body }) => {
    read(share, body);
    return { ok: true };
  });
}
