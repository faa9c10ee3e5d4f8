import { type Store, sql } from './store';

/** Friendships, inner circles and blocks: the one place that knows who is what to whom. */
export const tables = `
  CREATE TABLE IF NOT EXISTS friendship (
    userId TEXT NOT NULL,
    friendId TEXT NOT NULL,
    innerCircle INTEGER NOT NULL DEFAULT 0,
    since TEXT NOT NULL,
    PRIMARY KEY (userId, friendId)
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS circleMembers ON friendship (userId) WHERE innerCircle = 1;
  CREATE INDEX IF NOT EXISTS circlesOf ON friendship (friendId) WHERE innerCircle = 1;
  CREATE TABLE IF NOT EXISTS block (
    userId TEXT NOT NULL,
    blockedId TEXT NOT NULL,
    PRIMARY KEY (userId, blockedId)
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS blockOf ON block (blockedId);
`;

/** A friendship stands twice, once from each side, so that every look-up is one step. */
export async function befriend(store: Store, one: string, other: string, since = new Date()): Promise<void> {
  const row = (userId: string, friendId: string) =>
    sql`INSERT OR IGNORE INTO friendship (userId, friendId, since) VALUES (${userId}, ${friendId}, ${since})`;
  await store.batch([row(one, other), row(other, one)]);
}

/** Closes an account. Its sessions end too: a check on a dead session lets somebody else sign in on that phone. */
export async function restrict(store: Store, userId: string): Promise<void> {
  await store.batch([
    sql`UPDATE user SET restricted = 1 WHERE id = ${userId}`,
    sql`DELETE FROM session WHERE userId = ${userId}`,
  ]);
}
