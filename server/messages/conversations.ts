import { english } from '@/design/sentence';
import { BLOCKED } from '@/messages/engine/protocol';
import { clock } from '../base/clock';
import { notFound, Refusal } from '../base/refusal';
import { anyOf, type Sql, sql } from '../base/sql';
import { newId, type Store } from '../base/store';
import { blockedBetween, isBlocked } from '../people/blocks';
import { shownName } from '../people/names';
import { isAround } from '../profiles/settings';

export const conversationTables = `
  CREATE TABLE conversation (
    id TEXT PRIMARY KEY,
    -- The two people of a one-to-one conversation, in the order of their ids. A group has neither.
    oneId TEXT REFERENCES user ON DELETE CASCADE,
    otherId TEXT REFERENCES user ON DELETE CASCADE,
    name TEXT,
    pinnedMessageId TEXT,
    -- How often one of its messages has been changed or unsent, or a member's account deleted.
    changes INTEGER NOT NULL DEFAULT 0,
    createdAt TEXT NOT NULL,
    UNIQUE (oneId, otherId)
  ) WITHOUT ROWID;
  CREATE INDEX conversationWith ON conversation (otherId);
  CREATE TABLE conversationMember (
    conversationId TEXT NOT NULL REFERENCES conversation ON DELETE CASCADE,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    -- Whether the member has taken part: by a friendship with the other one, by writing, or by accepting a request.
    accepted INTEGER NOT NULL,
    listed INTEGER NOT NULL,
    pinned INTEGER NOT NULL DEFAULT 0,
    -- The times of the last message that was read, and of the last that was cleared away.
    readUpTo TEXT NOT NULL DEFAULT '',
    clearedUpTo TEXT NOT NULL DEFAULT '',
    PRIMARY KEY (conversationId, userId)
  ) WITHOUT ROWID;
  CREATE INDEX conversationsOf ON conversationMember (userId);
  -- Nobody leaves a group but with their account, which takes their messages along: phones still hold these.
  CREATE TRIGGER memberIsGone AFTER DELETE ON conversationMember
    BEGIN UPDATE conversation SET changes = changes + 1 WHERE id = old.conversationId; END;
  CREATE TABLE conversationReport (
    conversationId TEXT NOT NULL REFERENCES conversation ON DELETE CASCADE,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    reason TEXT NOT NULL,
    createdAt TEXT NOT NULL,
    PRIMARY KEY (conversationId, userId, reason)
  ) WITHOUT ROWID;
`;

export const MAX_MEMBERS = 50;

/** A conversation as one of its members has it. */
export interface Membership {
  id: string;
  userId: string;
  /** Null in a group. */
  otherId: string | null;
  name: string | null;
  pinnedMessageId: string | null;
  changes: number;
  createdAt: string;
  pinned: number;
  readUpTo: string;
  clearedUpTo: string;
  /** The other one is no friend, and has not been answered: they learn of no reading, no screenshot and no visit. */
  isStranger: number;
  blocked: number;
  /** This member has a message there, be it hidden from the list. */
  hasMessages: number;
}

/** Whether a member, given as a table, has `otherId` before them without having let them in. */
export const facesStranger = (member: Sql, otherId: Sql | string) =>
  sql`(NOT ${member}.accepted AND NOT EXISTS (
    SELECT 1 FROM friendship WHERE friendship.userId = ${member}.userId AND friendId = ${otherId}))`;

/** Every `Membership` of one person. */
export const membershipsOf = (userId: string) => sql`(
  SELECT own.*, ${blockedBetween(userId, sql`own.otherId`)} AS blocked,
    ${facesStranger(sql`own`, sql`own.otherId`)} AS isStranger,
    EXISTS (SELECT 1 FROM message WHERE conversationId = own.id AND message.createdAt > own.clearedUpTo) AS hasMessages
  FROM (
    SELECT id, userId, iif(oneId = userId, otherId, oneId) AS otherId, name, pinnedMessageId, changes, createdAt,
      accepted, pinned, listed, readUpTo, clearedUpTo
    FROM conversationMember JOIN conversation ON id = conversationId WHERE userId = ${userId}
  ) AS own)`;

/** The door to everything of a conversation: to anybody but a member it does not exist. */
export async function membership(store: Store, userId: string, id: string): Promise<Membership> {
  const found = await store.get<Membership>(sql`SELECT * FROM ${membershipsOf(userId)} WHERE id = ${id}`);
  if (!found) throw notFound('This conversation is no longer available.');
  return found;
}

export function requireUnblocked({ blocked }: Membership): void {
  if (blocked) throw new Refusal(403, BLOCKED);
}

export async function memberIdsOf(store: Store, { id }: Membership): Promise<string[]> {
  const members = await store.all<{ userId: string }>(
    sql`SELECT userId FROM conversationMember WHERE conversationId = ${id}`,
  );
  return members.map(({ userId }) => userId);
}

export const ownRow = ({ id, userId }: Membership) => sql`conversationId = ${id} AND userId = ${userId}`;

/** A conversation with a stranger arrives as a request; an empty one is none. */
export const isRequest = ({ isStranger, hasMessages }: Membership): boolean => !!isStranger && !!hasMessages;

/**
 * Those who have written to somebody and were not let in, though it be deleted there. Until then they learn nothing of
 * what is done about them.
 */
export const askersOf = (userId: string) => sql`(SELECT otherId FROM ${membershipsOf(userId)} AS own
  WHERE isStranger AND EXISTS (SELECT 1 FROM message WHERE conversationId = own.id))`;

/** What the inbox of a member says of a conversation. */
export const ownNews = ({ id, userId }: Membership) => sql`userId = ${userId} AND subject = ${id}
  AND type IN ('dm_message', 'dm_screenshot')
  AND actorId IN (SELECT member.userId FROM conversationMember AS member WHERE member.conversationId = ${id})`;

/** A one-to-one conversation is listed from its first message on, a group at once. */
export async function createConversation(store: Store, memberIds: string[], name?: string): Promise<string> {
  const id = newId();
  const isGroup = memberIds.length > 2;
  const [oneId, otherId] = isGroup ? [] : memberIds.toSorted();
  await store.batch([
    sql`INSERT INTO conversation (id, oneId, otherId, name, createdAt)
      VALUES (${id}, ${oneId}, ${otherId}, ${name}, ${clock.date()})`,
    sql`INSERT INTO conversationMember (conversationId, userId, accepted, listed)
      SELECT ${id}, value,
        ${isGroup} OR EXISTS (SELECT 1 FROM friendship WHERE userId = ${oneId} AND friendId = ${otherId}),
        ${isGroup}
      FROM ${anyOf(memberIds)}`,
  ]);
  return id;
}

export const openDirect = (store: Store, userId: string, withId: string): Promise<string> =>
  store.transaction(async () => {
    const [oneId, otherId] = [userId, withId].sort();
    const held = await store.get<{ id: string }>(
      sql`SELECT id FROM conversation WHERE oneId = ${oneId} AND otherId = ${otherId}`,
    );
    if (held) return held.id;
    const person = await store.get(
      sql`SELECT 1 FROM user WHERE id = ${withId} AND emailVerified AND ${isAround}`,
    );
    if (!person || withId === userId || (await isBlocked(store, userId, withId))) {
      throw notFound('You can’t message this person.');
    }
    return createConversation(store, [userId, withId]);
  });

/** A group of just these people that one of them has hidden. */
const hiddenGroup = (store: Store, userId: string, memberIds: string[]) =>
  store.get<{ id: string }>(sql`SELECT id FROM ${membershipsOf(userId)} AS own
    WHERE otherId IS NULL AND NOT listed AND hasMessages
      AND (SELECT json_group_array(userId) FROM (SELECT userId FROM conversationMember
        WHERE conversationId = own.id ORDER BY userId)) = ${JSON.stringify(memberIds.toSorted())}`);

export const openGroup = (store: Store, userId: string, userIds: string[]): Promise<string> =>
  store.transaction(async () => {
    const invited = [...new Set(userIds)].filter((id) => id !== userId);
    if (invited.length < 2) throw new Refusal(400, 'A group needs at least two friends.');
    const friends = await store.all<{ name: string; hasKeys: number }>(sql`SELECT ${shownName} AS name,
        EXISTS (SELECT 1 FROM messageIdentity WHERE messageIdentity.userId = friendId) AS hasKeys
      FROM friendship JOIN user ON user.id = friendId
      WHERE friendship.userId = ${userId} AND friendId IN ${anyOf(invited)} AND ${isAround}`);
    if (friends.length < invited.length) throw new Refusal(403, 'Only your friends can be added to a group.');
    const keyless = friends.filter(({ hasKeys }) => !hasKeys);
    if (keyless.length > 0) {
      throw new Refusal(
        409,
        english('{name} can’t get encrypted messages before opening Zemb. Try again after that.', {
          name: keyless.map(({ name }) => name).join(', '),
        }),
      );
    }
    const memberIds = [userId, ...invited];
    // As with one friend, choosing the same people again is the way back.
    const hidden = await hiddenGroup(store, userId, memberIds);
    if (!hidden) return createConversation(store, memberIds);
    await store.run(
      sql`UPDATE conversationMember SET listed = 1 WHERE conversationId = ${hidden.id} AND userId = ${userId}`,
    );
    return hidden.id;
  });
