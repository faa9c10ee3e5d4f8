import { clock } from '../base/clock';
import { anyOf, sql } from '../base/sql';
import type { Store } from '../base/store';
import { passesBlocks } from './blocks';

/** Friendships, requests, inner circles, follows and blocks: the one place that knows who is what to whom. */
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
  CREATE TABLE friendRequest (
    id TEXT PRIMARY KEY,
    fromId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    toId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    createdAt TEXT NOT NULL,
    UNIQUE (fromId, toId)
  );
  CREATE TABLE pastFriendship (
    endedById TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    friendId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    startedAt TEXT NOT NULL,
    endedAt TEXT NOT NULL
  );
  CREATE INDEX pastFriendsOf ON pastFriendship (endedById, friendId);
  CREATE TABLE follow (
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    followedId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    since TEXT NOT NULL,
    PRIMARY KEY (userId, followedId)
  ) WITHOUT ROWID;
  CREATE INDEX followersOf ON follow (followedId);
  CREATE INDEX closedAccounts ON user (id) WHERE restricted = 1;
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

/** Ends a friendship from both sides; with `block`, `one` also shuts `other` out, and every other tie goes too. */
export async function part(store: Store, one: string, other: string, { block = false } = {}): Promise<void> {
  const pair = anyOf([one, other]);
  const now = clock.date();
  const parting = [
    sql`INSERT INTO pastFriendship (endedById, friendId, startedAt, endedAt)
      SELECT userId, friendId, since, ${now} FROM friendship WHERE userId = ${one} AND friendId = ${other}`,
    sql`DELETE FROM friendship WHERE userId IN ${pair} AND friendId IN ${pair}`,
    sql`DELETE FROM postAlert WHERE authorId IN ${pair} AND userId IN ${pair}`,
    sql`DELETE FROM notification WHERE actorId IN ${pair} AND userId IN ${pair} AND type = 'friend_accept'`,
  ];
  const blocking = [
    sql`INSERT OR IGNORE INTO block (userId, blockedId) VALUES (${one}, ${other})`,
    sql`DELETE FROM friendRequest WHERE fromId IN ${pair} AND toId IN ${pair}`,
    sql`DELETE FROM follow WHERE userId IN ${pair} AND followedId IN ${pair}`,
    sql`DELETE FROM notification
      WHERE actorId IN ${pair} AND userId IN ${pair} AND NOT ${passesBlocks(sql`type`)}`,
    // Nobody is shown any more what the two wrote under each other's posts (`isDeedShown`).
    sql`DELETE FROM notification WHERE commentId IN (SELECT comment.id FROM comment JOIN post ON post.id = postId
      WHERE comment.userId IN ${pair} AND authorId IN ${pair} AND authorId != comment.userId)`,
    // Whoever is tagged can no longer see where, and others would go on taking the two for friends.
    sql`UPDATE post SET details = json_set(details, '$.taggedUserIds',
        (SELECT json_group_array(value) FROM json_each(details, '$.taggedUserIds') WHERE value NOT IN ${pair}))
      WHERE authorId IN ${pair}
        AND EXISTS (SELECT 1 FROM json_each(details, '$.taggedUserIds') WHERE value IN ${pair})`,
  ];
  await store.batch(block ? [...parting, ...blocking] : parting);
}

export async function unblock(store: Store, one: string, other: string): Promise<void> {
  await store.run(sql`DELETE FROM block WHERE userId = ${one} AND blockedId = ${other}`);
}

/** Closes an account. Its sessions end too: a check on a dead session lets somebody else sign in on that phone. */
export async function restrict(store: Store, userId: string): Promise<void> {
  await store.batch([
    sql`UPDATE user SET restricted = 1 WHERE id = ${userId}`,
    // They open nothing any more, but tell whoever still uses one why (`signedIn`).
    sql`UPDATE session SET expiresAt = ${new Date(clock.real())} WHERE userId = ${userId}`,
  ]);
}
