import { clock } from '../base/clock';
import { anyOf, sql } from '../base/sql';
import type { Store } from '../base/store';

/** Friendships, inner circles and blocks: the one place that knows who is what to whom. */
export const tables = `
  CREATE TABLE friendship (
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    friendId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    innerCircle INTEGER NOT NULL DEFAULT 0,
    since TEXT NOT NULL,
    PRIMARY KEY (userId, friendId)
  ) WITHOUT ROWID;
  CREATE INDEX circleMembers ON friendship (userId) WHERE innerCircle = 1;
  CREATE INDEX circlesOf ON friendship (friendId) WHERE innerCircle = 1;
  CREATE TABLE block (
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    blockedId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    PRIMARY KEY (userId, blockedId)
  ) WITHOUT ROWID;
  CREATE INDEX blockOf ON block (blockedId);
  CREATE TABLE postAlert (
    authorId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    PRIMARY KEY (authorId, userId)
  ) WITHOUT ROWID;
`;

/** A friendship stands twice, once from each side, so that every look-up is one step. */
export async function befriend(
  store: Store,
  one: string,
  other: string,
  since = clock.date(),
): Promise<void> {
  const row = (userId: string, friendId: string) =>
    sql`INSERT OR IGNORE INTO friendship (userId, friendId, since) VALUES (${userId}, ${friendId}, ${since})`;
  await store.batch([row(one, other), row(other, one)]);
}

/** Ends a friendship from both sides; with `block`, `one` also shuts `other` out. */
export async function part(store: Store, one: string, other: string, { block = false } = {}): Promise<void> {
  const pair = [one, other];
  await store.batch([
    sql`DELETE FROM friendship WHERE userId IN ${anyOf(pair)} AND friendId IN ${anyOf(pair)}`,
    ...(block ? [sql`INSERT OR IGNORE INTO block (userId, blockedId) VALUES (${one}, ${other})`] : []),
  ]);
}

/** Closes an account. Its sessions end too: a check on a dead session lets somebody else sign in on that phone. */
export async function restrict(store: Store, userId: string): Promise<void> {
  await store.batch([
    sql`UPDATE user SET restricted = 1 WHERE id = ${userId}`,
    sql`DELETE FROM session WHERE userId = ${userId}`,
  ]);
}
