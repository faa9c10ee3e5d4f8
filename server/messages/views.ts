// The conversation list and the pages of one conversation.

import type { Member } from '@/messages/engine/protocol';
import type {
  ChangedMessages,
  ChatThread,
  ConversationList,
  MessageRecipient,
  ThreadSummary,
} from '@/messages/state/records';
import type { House } from '../base/house';
import { type Sql, sql, truth } from '../base/sql';
import type { Store } from '../base/store';
import { signalNews } from '../notifications/news';
import { shownName } from '../people/names';
import { isAround, isOn } from '../profiles/settings';
import { isRequest, type Membership, memberIdsOf, membershipsOf, ownNews, ownRow } from './conversations';
import { identitiesOf } from './keys/holders';
import { messagesOf, messageWithId } from './messages';

const PAGE = 50;
/** The reader asks only once: a message left out would show for ever what its writer has taken back. */
const MOST_CHANGES = 1000;
const VOICE_LIMIT_SECONDS = 30;

/**
 * What follows a FROM, with the reader left out. The conversation may be given as a column, such
 * as own.id, which ties the subquery to each row of the query around it.
 */
const otherMembers = (conversationId: Sql | string, userId: string) =>
  sql`conversationMember AS member JOIN user ON user.id = member.userId
    WHERE member.conversationId = ${conversationId} AND member.userId <> ${userId}`;

/**
 * With no other member left, group_concat gives NULL and the name falls back to "Group".
 */
const namesOf = (members: Sql) =>
  sql`(SELECT coalesce(group_concat(${shownName}, ', '), 'Group') FROM ${members})`;

/** A record of many columns is built several times faster in the database than out of what it hands over one by one. */
async function records<Row>(store: Store, rows: Sql): Promise<Row[]> {
  // Patching an empty record leaves out the fields that are null.
  const list = await store.all<{ json: string }>(sql`SELECT json_patch('{}', record) AS json FROM (${rows})`);
  // A column that was NULL is missing from the parsed record, so it reads as undefined and not as
  // null.
  return list.map(({ json }) => JSON.parse(json));
}

/**
 * One statement makes a row for each listed membership. Both joins are LEFT, because a group has
 * no single other person and a new or cleared conversation has no last message; such a thread is
 * then placed by the time it was created. Unread messages count from the later of reading and
 * clearing: read up to 10:00 and cleared at 10:30, only those after 10:30 count. A text goes out
 * as ciphertext with an empty lastMessage, for the device to open.
 */
export async function conversationList(store: Store, viewerId: string): Promise<ConversationList> {
  const threads = await records<ThreadSummary>(
    store,
    sql`SELECT json_object(
        'id', own.id,
        'otherName', coalesce(own.name, ${shownName}, ${namesOf(otherMembers(sql`own.id`, viewerId))}),
        'otherAvatarUrl', iif(own.blocked, NULL, user.image),
        'otherUsername', user.username,
        'otherUserId', user.id,
        'isGroup', ${truth(sql`own.otherId IS NULL`)},
        'isRequest', ${truth(sql`own.isStranger`)},
        'blocked', ${truth(sql`own.blocked`)},
        'pinned', ${truth(sql`own.pinned`)},
        'unreadCount', (SELECT count(*) FROM message WHERE conversationId = own.id AND quiet = 0
          AND message.createdAt > max(own.readUpTo, own.clearedUpTo) AND senderId <> ${viewerId}),
        'lastMessageAt', coalesce(last.createdAt, own.createdAt),
        'lastMessageId', last.id,
        'lastMessage', CASE WHEN last.isUnsent THEN 'Message unsent' WHEN last.kind <> 'text' THEN last.body ELSE '' END,
        'lastMessageKind', coalesce(last.kind, 'text'),
        'lastMessageCiphertext', iif(last.kind = 'text' AND NOT last.isUnsent, last.body, NULL),
        'lastFromMe', ${truth(sql`last.senderId = ${viewerId}`)},
        'changes', own.changes,
        'historyClearedAt', nullif(own.clearedUpTo, '')
      ) AS record
      FROM ${membershipsOf(viewerId)} AS own
      LEFT JOIN user ON user.id = own.otherId
      -- A friend's heart, or the next position of somebody on their way, does not hide what was written last.
      LEFT JOIN message AS last ON last.rowid = (SELECT rowid FROM message
        WHERE conversationId = own.id AND message.createdAt > own.clearedUpTo
          AND (quiet = 0 OR (isUnsent AND kind = 'text'))
        ORDER BY message.createdAt DESC LIMIT 1)
      WHERE own.listed AND NOT (own.isStranger AND own.blocked)
      ORDER BY coalesce(last.createdAt, own.createdAt) DESC`,
  );
  // The name that is shown is also the one sorted by. NOCASE folds only the letters A to Z, so
  // names in other scripts go by their code points.
  const recipients = await records<MessageRecipient>(
    store,
    sql`SELECT json_object('id', id, 'name', ${shownName}, 'username', username, 'avatarUrl', image) AS record
      FROM friendship JOIN user ON id = friendId WHERE userId = ${viewerId} AND ${isAround}
      ORDER BY ${shownName} COLLATE NOCASE`,
  );
  // An account that may not send is refused before it gets here.
  return { viewerId, canSend: true, threads, recipients };
}

/**
 * The other side of a conversation as one row, be it a person or a group. In a group otherId is
 * null and matches no user, so username and location stay null.
 */
interface Others {
  name: string;
  username: string | null;
  /** Told to friends alone. */
  location: string | null;
  /**
   * The earliest position among the others: if they have read up to 10:05, 10:00 and 09:50, this
   * is 09:50, so a message counts as read only once everybody has reached it.
   */
  readUpTo: string | null;
}

async function othersIn(store: Store, { id, userId, otherId }: Membership): Promise<Others> {
  const members = otherMembers(id, userId);
  const others = await store.get<Others>(sql`SELECT ${namesOf(members)} AS name,
    (SELECT min(readUpTo) FROM ${members}) AS readUpTo,
    (SELECT username FROM user WHERE id = ${otherId}) AS username,
    (SELECT coalesce(travelCity, homeCity) FROM user JOIN friendship ON friendId = id
      WHERE id = ${otherId} AND userId = ${userId} AND NOT ${isOn(sql`user.id`, 'hideCity')}) AS location`);
  // The outer SELECT has no FROM, so it gives exactly one row even if nobody else is left in the
  // conversation.
  return others!;
}

/** The newest page, which counts as read unless nobody can read it there yet, or the page before a message. */
export async function threadPage(
  house: House,
  own: Membership,
  { beforeId, isRead }: { beforeId?: string; isRead: boolean },
): Promise<ChatThread> {
  const { store } = house;
  // Without an id this stays falsy and the condition below turns into TRUE, which gives the newest
  // page.
  const before = beforeId && (await messageWithId(store, own, beforeId)).createdAt;
  // One message more than a page shows whether older ones exist: 51 found means hasMoreMessages,
  // and 50 go out. The steps below rely on the newest coming first. IS NOT also keeps the rows
  // where moves is NULL, which <> would drop.
  const found = await messagesOf(
    store,
    own,
    sql`message.moves IS NOT '' AND ${before ? sql`message.createdAt < ${before}` : sql`TRUE`}`,
    PAGE + 1,
  );
  // Asked for by itself, since the pinned message may be far older than this page. If it is not
  // found, the default makes it null.
  const [pinnedMessage = null] = own.pinnedMessageId
    ? await messagesOf(store, own, sql`message.id = ${own.pinnedMessageId}`)
    : [];
  const others = await othersIn(store, own);

  // The empty string sorts before any time, so an empty page never counts as reading.
  const newest = found[0]?.createdAt ?? '';
  if (isRead && newest > own.readUpTo) {
    // Only rows still unread are touched, so met tells whether this reading changed anything in
    // the inbox.
    const met = await store.note(sql`UPDATE notification SET read = 1 WHERE ${ownNews(own)} AND read = 0`);
    // Only put together here and run in the next line. The max keeps the position from going back
    // when another device has meanwhile read further. For a stranger the check before it stops the
    // update, so opening a request does not move the position that its writer sees as
    // otherLastReadAt.
    const readUpTo = sql`UPDATE conversationMember SET readUpTo = max(readUpTo, ${newest}) WHERE ${ownRow(own)}`;
    const hasMoved = !own.isStranger && (await store.note(readUpTo)) > 0;
    // Other devices count these messages, also where the notifications were marked as read before.
    const isCounted = found.some(
      ({ senderId, createdAt }) => senderId !== own.userId && createdAt > own.readUpTo,
    );
    // The own record still holds the position from before the update, which isCounted needs. If
    // the reader was at 10:00 and the only newer message, of 10:05, is their own, the position
    // moves but no signal goes out.
    if (met || (hasMoved && isCounted)) signalNews(house, 'inbox', [own.userId]);
  }
  // The own record was loaded before the messages. A change that falls in between is therefore
  // above the count given here and comes once more through changedSince, where a count read later
  // could skip it.
  return {
    thread: {
      viewerId: own.userId,
      otherUser: {
        name: others.name,
        username: others.username ?? undefined,
        location: others.location ?? undefined,
      },
      groupName: own.name ?? undefined,
      isGroup: own.otherId === null,
      canSend: !own.blocked,
      blocked: !!own.blocked,
      isRequest: isRequest(own),
      historyClearedAt: own.clearedUpTo || null,
      hasMoreMessages: found.length > PAGE,
      pinnedMessage,
      changes: own.changes,
      otherLastReadAt: (!own.blocked && others.readUpTo) || undefined,
      messages: found.slice(0, PAGE).reverse(),
    },
    voiceLimitSeconds: VOICE_LIMIT_SECONDS,
  };
}

/** The messages changed or unsent after so many changes of the conversation. */
export async function changedSince(store: Store, own: Membership, changes: number): Promise<ChangedMessages> {
  // Named by themselves, or the whole conversation would be looked through for them.
  const changed = sql`(SELECT rowid FROM message WHERE conversationId = ${own.id} AND change > ${changes})`;
  // Strictly more than the given count: a device that knows of 7 changes gets the messages whose
  // latest change is 8 or higher.
  return {
    messages: await messagesOf(store, own, sql`message.rowid IN ${changed}`, MOST_CHANGES),
    memberIds: await memberIdsOf(store, own),
  };
}

/**
 * The reader is not filtered out, so their own identities come along with those of the others. The
 * lookups run side by side, yet the result keeps the order of the members.
 */
export async function membersWithKeys(store: Store, { id }: Membership): Promise<Member[]> {
  const members = await store.all<Omit<Member, 'identities'>>(sql`SELECT userId, ${shownName} AS name
    FROM conversationMember JOIN user ON id = userId WHERE conversationId = ${id}`);
  return Promise.all(
    members.map(async (member) => ({ ...member, identities: await identitiesOf(store, member.userId) })),
  );
}
