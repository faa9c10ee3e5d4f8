import { z } from 'zod';
import type { Delivered, Delivery, Envelope } from '@/messages/engine/protocol';
import { EDIT_WINDOW_MS, ENCRYPTED, MAX_EDITS, type ThreadMessage } from '@/messages/state/records';
import { clock, SECOND } from '../base/clock';
import type { House } from '../base/house';
import { type Attempt, giveUp, isGivenUp } from '../base/once';
import { notFound, Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { anyOf, type Sql, sql } from '../base/sql';
import { newId, type Store } from '../base/store';
import { countMessage } from '../files/allowance';
import { signalNews } from '../notifications/news';
import { notify, withdraw } from '../notifications/notify';
import { shownName } from '../people/names';
import { attachFile } from './attachments';
import {
  facesStranger,
  MAX_MEMBERS,
  type Membership,
  memberIdsOf,
  ownRow,
  requireUnblocked,
} from './conversations';
import { keysChanged } from './keys/holders';
import { bytes } from './keys/routes';
import { signal } from './realtime';

export const messageTables = `
  CREATE TABLE message (
    id TEXT NOT NULL UNIQUE,
    conversationId TEXT NOT NULL REFERENCES conversation ON DELETE CASCADE,
    senderId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    -- "text" for everything that is encrypted, else the kind of a notice. A reaction that was taken back says so.
    kind TEXT NOT NULL,
    quiet INTEGER NOT NULL,
    createdAt TEXT NOT NULL,
    editedAt TEXT,
    editCount INTEGER NOT NULL DEFAULT 0,
    isUnsent INTEGER NOT NULL DEFAULT 0,
    -- The number of its last change among those of the conversation.
    change INTEGER,
    -- The live location whose newest position this is; '' once there is a newer one, and then no page holds it.
    moves TEXT,
    body TEXT NOT NULL
  );
  CREATE UNIQUE INDEX messagesInOrder ON message (conversationId, createdAt);
  CREATE INDEX messagesThatCount ON message (conversationId, createdAt, senderId) WHERE quiet = 0;
  CREATE INDEX messagesBy ON message (senderId);
  CREATE INDEX changedMessages ON message (conversationId, change) WHERE change IS NOT NULL;
`;

const SCREENSHOT = 'screenshot';
/** One capture may be reported twice. */
const SAME_SCREENSHOT = 3 * SECOND;

type MessageRow = Pick<ThreadMessage, 'id' | 'senderId' | 'senderName' | 'kind' | 'body' | 'createdAt'> & {
  editedAt: string | null;
  editCount: number;
  isUnsent: number;
};

/** Nothing but the name tells whose words those of a group are, and two friends may have the same one. */
const nameInGroup = (id: string) => sql`iif(1 < (SELECT count(*) FROM conversationMember AS member
    JOIN user AS other ON other.id = member.userId
    WHERE member.conversationId = ${id} AND coalesce(nullif(other.displayName, ''), other.name) = ${shownName}),
  user.username, ${shownName})`;

/** The newest messages of a conversation that its member has not cleared away, newest first. */
export async function messagesOf(
  store: Store,
  own: Membership,
  where: Sql,
  limit = 1,
): Promise<ThreadMessage[]> {
  const senderName = own.otherId === null ? nameInGroup(own.id) : shownName;
  const rows =
    await store.all<MessageRow>(sql`SELECT message.id, senderId, ${senderName} AS senderName, kind, body,
      message.createdAt, editedAt, editCount, isUnsent
    FROM message JOIN user ON user.id = senderId
    WHERE conversationId = ${own.id} AND message.createdAt > ${own.clearedUpTo} AND ${where}
    ORDER BY message.createdAt DESC LIMIT ${limit}`);
  return rows.map(({ editedAt, editCount, isUnsent, ...message }) => ({
    ...message,
    ...(editedAt && { editedAt, editCount }),
    ...(isUnsent && { isUnsent: true }),
    encryption: message.kind === SCREENSHOT ? 'none' : ENCRYPTED,
  }));
}

export async function messageWithId(store: Store, own: Membership, id: string): Promise<ThreadMessage> {
  const [message] = await messagesOf(store, own, sql`message.id = ${id}`);
  if (!message) throw notFound('This message is no longer available.');
  return message;
}

/** One that is neither unsent nor, for this member, cleared away. */
export async function standingMessage(store: Store, own: Membership, id: string): Promise<ThreadMessage> {
  const message = await messageWithId(store, own, id);
  if (message.isUnsent) throw notFound('This message was unsent.');
  return message;
}

/** The message that began a live location, which moves on while that stands and until a friendship ends. */
export async function movingMessage(store: Store, own: Membership, id: string): Promise<ThreadMessage> {
  const message = await standingMessage(store, own, id);
  const pair = anyOf([own.userId, own.otherId ?? '']);
  const parted = await store.get(sql`SELECT 1 FROM pastFriendship
    WHERE endedById IN ${pair} AND friendId IN ${pair} AND endedAt > ${message.createdAt}`);
  if (parted) throw notFound('This message is no longer available.');
  return message;
}

export const lastMessageTime = (conversationId: string) =>
  sql`(SELECT coalesce(max(createdAt), '') FROM message WHERE message.conversationId = ${conversationId})`;

export interface NewMessage {
  id: string;
  conversationId: string;
  senderId: string;
  body: string;
  kind?: string;
  quiet?: boolean;
  moves?: string;
}

export const insertMessage = (
  { id, conversationId, senderId, body, kind = 'text', quiet = false, moves }: NewMessage,
  at: Date,
) =>
  sql`INSERT INTO message (id, conversationId, senderId, kind, quiet, createdAt, moves, body)
    VALUES (${id}, ${conversationId}, ${senderId}, ${kind}, ${quiet}, ${at}, ${moves}, ${body})`;

async function append(house: House, message: NewMessage): Promise<void> {
  const { store } = house;
  const { conversationId, senderId, kind, quiet } = message;
  // The time is also the order, the paging cursor and the read mark: no two messages may share one.
  const last = await store.get<{ time: string }>(sql`SELECT ${lastMessageTime(conversationId)} AS time`);
  await store.run(insertMessage(message, new Date(Math.max(clock.now(), (Date.parse(last!.time) || 0) + 1))));
  signal(house, conversationId, 'message.new');
  if (quiet) return;
  await store.run(sql`UPDATE conversationMember SET listed = 1 WHERE conversationId = ${conversationId}`);
  // Their other devices list it too; the readers hear by their notification.
  signalNews(house, 'inbox', [senderId]);
  const readers = await store.all<{ userId: string; isAsked: number }>(
    sql`SELECT userId, ${facesStranger(sql`member`, senderId)} AS isAsked
      FROM conversationMember AS member WHERE conversationId = ${conversationId} AND userId <> ${senderId}`,
  );
  await notify(house, {
    type: kind === SCREENSHOT ? 'dm_screenshot' : 'dm_message',
    actorId: senderId,
    to: readers.map(({ userId }) => userId),
    about: conversationId,
    link: `/messages/${conversationId}`,
    // A stranger is not to ring a phone again and again.
    ringsOnce: readers.some(({ isAsked }) => isAsked),
  });
}

const epoch = z.int().min(0);
const envelopeShape = schemaOf<Envelope>()(
  z.strictObject({
    version: z.literal(1),
    id: z.string().regex(/^[0-9a-f]{32}$/),
    threadId: z.string(),
    senderId: z.string(),
    senderEpoch: epoch,
    body: z.base64(),
    keys: z.array(z.strictObject({ userId: z.string(), epoch, key: bytes(48) })).max(MAX_MEMBERS),
  }),
);

function envelopeOf({ id, userId }: Membership, ciphertext: string): Envelope {
  let parsed: unknown;
  try {
    parsed = JSON.parse(ciphertext);
  } catch {
    throw new Refusal(400, 'Only encrypted messages can be sent.');
  }
  const envelope = read(envelopeShape, parsed);
  if (envelope.threadId !== id || envelope.senderId !== userId) {
    throw new Refusal(400, 'This message was sealed for another conversation or sender.');
  }
  return envelope;
}

/** Senders keep the keys that they know. This is what makes a removed device read nothing sent after. */
async function requireNewestKeys(store: Store, { threadId, senderId, senderEpoch, keys }: Envelope) {
  const members = await store.all<{ userId: string; epoch: number | null }>(sql`SELECT userId,
      (SELECT max(epoch) FROM messageIdentity WHERE messageIdentity.userId = member.userId) AS epoch
    FROM conversationMember AS member WHERE conversationId = ${threadId}`);
  const isAddressed = (member: (typeof members)[number]) =>
    keys.some(({ userId, epoch }) => userId === member.userId && epoch === member.epoch) &&
    (member.userId !== senderId || member.epoch === senderEpoch);
  if (keys.length !== members.length || !members.every(isAddressed)) throw keysChanged();
}

/** What its sender has taken back before it came. */
const underway = ({ userId }: Membership, key: string): Attempt => ({ userId, action: 'message', key });

export async function sendMessage(house: House, own: Membership, delivery: Delivery): Promise<Delivered> {
  const { store } = house;
  const { ciphertext: body, quiet, fileAddress, moves } = delivery;
  const envelope = envelopeOf(own, body);
  const { id } = envelope;
  const held = await store.get<Pick<NewMessage, 'conversationId' | 'senderId' | 'body'>>(
    sql`SELECT conversationId, senderId, body FROM message WHERE id = ${id}`,
  );
  // Sent again after a lost answer.
  if (held?.conversationId === own.id && held.senderId === own.userId)
    return { held: held.body || undefined };
  // Words that were taken back may still stand in another tab. There they are kept, and go out as another message.
  if (held || (await isGivenUp(store, underway(own, id))))
    throw new Refusal(409, 'This message could not be sent. Please try again.');
  requireUnblocked(own);
  if (moves) {
    const { createdAt } = await movingMessage(store, own, moves);
    // Hours of them would fill page after page in front of the last words.
    await store.run(sql`UPDATE message SET moves = '' WHERE conversationId = ${own.id}
      AND createdAt > ${createdAt} AND senderId = ${own.userId} AND moves = ${moves}`);
  }
  await requireNewestKeys(store, envelope);
  await countMessage(store, own.userId, body);
  await append(house, { id, conversationId: own.id, senderId: own.userId, body, quiet, moves });
  if (fileAddress) await attachFile(store, id, own.userId, fileAddress);
  // Answering a request accepts it.
  await store.run(sql`UPDATE conversationMember SET accepted = 1 WHERE ${ownRow(own)} AND NOT accepted`);
  return {};
}

/** Of what lists of conversations show as well, and phones keep with the chat for want of a connection. */
export async function tellMembers(house: House, own: Membership): Promise<void> {
  signal(house, own.id, 'message.changed');
  signalNews(house, 'inbox', await memberIdsOf(house.store, own));
}

/** Open chats read the newest page again and again. The change's number tells them to ask for what lies before it. */
async function change(house: House, own: Membership, id: string, assignments: Sql): Promise<void> {
  await house.store.batch([
    sql`UPDATE conversation SET changes = changes + 1 WHERE id = ${own.id}`,
    sql`UPDATE message SET ${assignments},
      change = (SELECT changes FROM conversation WHERE conversation.id = ${own.id}) WHERE id = ${id}`,
  ]);
  await tellMembers(house, own);
}

async function ownMessage(store: Store, own: Membership, id: string): Promise<ThreadMessage> {
  const message = await messageWithId(store, own, id);
  if (message.senderId !== own.userId || message.encryption !== ENCRYPTED) {
    throw new Refusal(403, 'You can only change your own messages.');
  }
  return message;
}

export async function editMessage(house: House, own: Membership, ciphertext: string): Promise<void> {
  const { store } = house;
  requireUnblocked(own);
  const envelope = envelopeOf(own, ciphertext);
  const { id, body, isUnsent, editCount = 0, createdAt } = await ownMessage(store, own, envelope.id);
  // A phone sends it again by itself when its line died before the answer.
  if (body === ciphertext) return;
  if (isUnsent || editCount >= MAX_EDITS || clock.now() - Date.parse(createdAt) >= EDIT_WINDOW_MS) {
    throw new Refusal(409, 'This message can no longer be edited.');
  }
  await requireNewestKeys(store, envelope);
  const edit = sql`body = ${ciphertext}, editedAt = ${clock.date()}, editCount = editCount + 1`;
  await change(house, own, id, edit);
}

/** Nobody is called to a conversation in which nothing of this member's is left to read. */
async function withdrawNews(house: House, { id, userId }: Membership): Promise<void> {
  const told = await house.store.all<{ to: string }>(sql`SELECT notification.userId AS "to"
    FROM notification JOIN conversationMember AS member ON conversationId = subject AND member.userId = notification.userId
    WHERE actorId = ${userId} AND type = 'dm_message' AND subject = ${id} AND read = 0
      AND NOT EXISTS (SELECT 1 FROM message WHERE conversationId = subject AND senderId = actorId AND quiet = 0
        AND message.createdAt > max(readUpTo, clearedUpTo))`);
  for (const { to } of told) await withdraw(house, { type: 'dm_message', actorId: userId, about: id, to });
}

export async function unsendMessage(house: House, own: Membership, id: string): Promise<void> {
  // It may still be on its way, and then never arrives.
  const hasCome = await house.store.get(sql`SELECT 1 FROM message WHERE id = ${id}`);
  if (!hasCome) return void (await giveUp(house.store, underway(own, id)));
  await ownMessage(house.store, own, id);
  await house.store.run(
    sql`UPDATE conversation SET pinnedMessageId = NULL WHERE id = ${own.id} AND pinnedMessageId = ${id}`,
  );
  // Of a message one sees that it was unsent. A reaction was none, and leaves nothing.
  const kind = sql`iif(quiet AND NOT isUnsent, 'reaction', kind)`;
  await change(house, own, id, sql`kind = ${kind}, isUnsent = 1, quiet = 1, body = ''`);
  await withdrawNews(house, own);
}

export async function noteScreenshot(house: House, own: Membership): Promise<void> {
  if (own.isStranger || own.blocked || (await messagesOf(house.store, own, sql`TRUE`)).length === 0) return;
  const since = new Date(clock.now() - SAME_SCREENSHOT);
  const recent = sql`kind = ${SCREENSHOT} AND senderId = ${own.userId} AND message.createdAt > ${since}`;
  if ((await messagesOf(house.store, own, recent)).length > 0) return;
  const notice = { kind: SCREENSHOT, body: 'took a screenshot' };
  await append(house, { id: newId(), conversationId: own.id, senderId: own.userId, ...notice });
}
