/** Each member has one thread with the support. The admins are the staff; either side hears of the other in the inbox. */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { Pair } from '@/design/sentence';
import {
  SUPPORT,
  SUPPORT_NAME,
  type SupportAction,
  type SupportConversation,
  type SupportMessage,
  type SupportOpening,
} from '@/support/threads/conversation';
import { sendLetter } from '../account/letters';
import { clock, HOUR } from '../base/clock';
import type { Area, DemoIds, House } from '../base/house';
import { attemptOf, once } from '../base/once';
import { notFound, Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import { newId, type Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { signalNews } from '../notifications/news';
import { notify } from '../notifications/notify';
import { shownName } from '../people/names';
import { readsArabic } from '../settings/settings';
import { tellOfWaiting } from './admins';

/**
 * UNIQUE on `userId` is what keeps a member to one thread, and `threadOf` relies on it. A message
 * outlives the account of a staff member who wrote it, with an empty sender, whereas deleting the
 * member takes the thread and its messages along.
 */
const tables = `
  CREATE TABLE supportThread (
    id TEXT PRIMARY KEY,
    userId TEXT NOT NULL UNIQUE REFERENCES user ON DELETE CASCADE,
    status TEXT NOT NULL DEFAULT 'open',
    -- Whether the member last wrote while their account was closed.
    fromOutside INTEGER NOT NULL DEFAULT 0
  );
  CREATE TABLE supportMessage (
    id TEXT PRIMARY KEY,
    threadId TEXT NOT NULL REFERENCES supportThread ON DELETE CASCADE,
    senderId TEXT REFERENCES user ON DELETE SET NULL,
    body TEXT NOT NULL,
    createdAt TEXT NOT NULL
  );
  CREATE INDEX supportMessagesOf ON supportMessage (threadId, id);
`;

const MOST_SHOWN = 200;
const MESSAGES_AN_HOUR = 60;

interface Thread {
  id: string;
  userId: string;
  status: SupportConversation['status'];
  fromOutside: number;
}

const opening = schemaOf<SupportOpening>()(z.object({ action: z.literal('open') }));

/**
 * The text is trimmed before it is measured, so a message of spaces alone is refused as empty.
 */
const change = schemaOf<SupportAction>()(
  z.discriminatedUnion('action', [
    z.object({
      action: z.literal('send'),
      body: z.string().trim().min(1, 'Write something first.').max(4000, 'This message is too long.'),
    }),
    z.object({ action: z.literal('status'), status: z.enum(['open', 'resolved']) }),
  ]),
);

/**
 * Gets the member's thread and makes it on first use. If there is one, the insert is ignored and
 * the fresh id is dropped, so two calls at once end up with the same row. Either way a row exists
 * when it is read.
 */
async function threadOf(store: Store, userId: string): Promise<Thread> {
  await store.run(sql`INSERT OR IGNORE INTO supportThread (id, userId) VALUES (${newId()}, ${userId})`);
  return (await store.get<Thread>(sql`SELECT * FROM supportThread WHERE userId = ${userId}`))!;
}

async function threadFor(store: Store, viewer: Viewer, id: string): Promise<Thread> {
  const thread = await store.get<Thread>(sql`SELECT * FROM supportThread WHERE id = ${id}`);
  // A thread that does not exist and one that belongs to somebody else give the same answer, so an
  // id reveals nothing to a stranger.
  if (thread && (thread.userId === viewer.id || viewer.isAdmin)) return thread;
  throw notFound('This conversation is not available.');
}

/** Whoever cannot sign in has only their mailbox, and waits there also when the account was opened before the answer. */
async function mailOutside(house: House, { userId, fromOutside }: Thread, body: string) {
  // Finds a row only if the account is closed now or was closed when the member last wrote.
  // Someone who wrote while restricted and was let back in before the answer is found with
  // `restricted` 0, and so is told to sign in.
  const outside = await house.store.get<{ email: string; restricted: number }>(
    sql`SELECT email, restricted FROM user WHERE id = ${userId} AND (restricted OR ${fromOutside})`,
  );
  if (!outside) return;
  // A letter cannot be taken back, so it waits for the commit: an answer that is rolled back must
  // not reach the mailbox.
  house.store.afterCommit(() =>
    sendLetter(house, {
      to: outside.email,
      subject: ['Zemb Support has answered you', 'ردّ عليك دعم زمب'],
      secret: body,
      advice: outside.restricted
        ? ['To write back, use the status page.', 'للرد علينا اكتب من صفحة حالة الخدمة.']
        : ['Your account is open. To write back, sign in.', 'حسابك مفتوح. للرد علينا سجّل دخولك.'],
    }),
  );
}

async function staffOf(store: Store): Promise<string[]> {
  const staff = await store.all<{ id: string }>(sql`SELECT id FROM user WHERE isAdmin`);
  return staff.map(({ id }) => id);
}

/** A member's message reopens the thread. */
async function write(house: House, thread: Thread, senderId: string, body: string) {
  const { store } = house;
  // The side is decided by who owns the thread, not by `isAdmin`. An admin who writes in their own
  // thread counts as the member there.
  const fromMember = senderId === thread.userId;
  const id = newId();
  await store.run(sql`INSERT INTO supportMessage (id, threadId, senderId, body, createdAt)
    VALUES (${id}, ${thread.id}, ${senderId}, ${body}, ${clock.date()})`);
  // `fromOutside` is set afresh with each message of the member, so it goes back to 0 once they
  // write from an open account. An answer leaves both columns alone and goes by mail if needed.
  if (fromMember)
    await store.run(sql`UPDATE supportThread SET status = 'open',
      fromOutside = (SELECT restricted FROM user WHERE id = ${senderId}) WHERE id = ${thread.id}`);
  else await mailOutside(house, thread, body);
  await notify(house, {
    type: fromMember ? 'support_request' : 'support_reply',
    actorId: senderId,
    to: fromMember ? await staffOf(store) : thread.userId,
    about: thread.id,
    link: `/support/${thread.id}`,
  });
  return id;
}

/** Words that were changed before they were sent again take the place of the earlier ones. */
async function rewrite(house: House, thread: Thread, senderId: string, id: string | undefined, body: string) {
  // Changes the row only if id, thread and sender all fit. With no earlier id nothing matches, the
  // result is false and the caller writes a new message. The time of the message and the status of
  // the thread stay as they were.
  const isHeld = await house.store.run(sql`UPDATE supportMessage SET body = ${body}
    WHERE id = ${id} AND threadId = ${thread.id} AND senderId = ${senderId}`);
  // The letter that went out before carried the old words, so the new ones are mailed as well.
  if (isHeld && senderId !== thread.userId) await mailOutside(house, thread, body);
  return isHeld > 0;
}

/**
 * Counts what this sender wrote in this thread during the past hour, before the new message is
 * added. With 59 the next one passes and makes it 60; the one after that is refused.
 */
async function refuseFlood(store: Store, threadId: string, senderId: string) {
  const lately = await store.all(sql`SELECT 1 FROM supportMessage
    WHERE threadId = ${threadId} AND senderId = ${senderId} AND createdAt > ${new Date(clock.now() - HOUR)}`);
  if (lately.length >= MESSAGES_AN_HOUR)
    throw new Refusal(429, 'You are going a little fast. Wait a moment, then try again.');
}

/**
 * For what a member tells the staff from another screen. It is answered in the thread like any other message. The same
 * words again within the hour are another try of a phone that had no answer, unless the staff has dealt with them. Answers
 * the message's id, which changed words come with.
 */
export const tellSupport = (house: House, userId: string, body: string, earlier?: string): Promise<string> =>
  house.store.transaction(async () => {
    const thread = await threadOf(house.store, userId);
    // Changed words are tried first, and a repeat next. Both return before the limit is checked,
    // so trying again works even for a member who has used up the hour.
    if (earlier && (await rewrite(house, thread, userId, earlier, body))) return earlier;
    // Takes the newest message of either side. If the staff has answered since, the sender differs
    // and the same words count as a new message; a resolved thread has the same effect.
    const newest = await house.store.get<{ id: string; senderId: string; body: string }>(
      sql`SELECT id, senderId, body FROM supportMessage
        WHERE threadId = ${thread.id} AND createdAt > ${new Date(clock.now() - HOUR)} ORDER BY id DESC LIMIT 1`,
    );
    if (thread.status === 'open' && newest?.senderId === userId && newest.body === body) return newest.id;
    await refuseFlood(house.store, thread.id, userId);
    return write(house, thread, userId, body);
  });

/** The same in words of the app's own, in the language of whoever they come from. */
export async function tellFor(
  house: House,
  viewer: Pick<Viewer, 'id' | 'locale'>,
  [en, ar]: Pair,
): Promise<void> {
  // No earlier id is passed on, so a second try is recognised by its words alone. They therefore
  // have to come out the same each time.
  const isArabic = await readsArabic(house.store, viewer);
  await tellSupport(house, viewer.id, isArabic ? ar : en);
}

function routes(app: FastifyInstance, house: House) {
  const { store } = house;
  type OfThread = { Params: { id: string } };

  // Opening again gives the id of the same thread, so the app may ask whenever it needs it.
  app.post(SUPPORT, async ({ viewer, body }) => {
    read(opening, body);
    return { threadId: (await threadOf(store, viewer.id)).id };
  });

  app.get<OfThread>(`${SUPPORT}/:id`, async ({ viewer, params }): Promise<SupportConversation> => {
    const thread = await threadFor(store, viewer, params.id);
    // Anybody can bear another's name, and the staff would delete the wrong account.
    const memberName = viewer.isAdmin ? sql`'@' || username` : shownName;
    // Takes the newest 200 by descending id and turns them round below, so they are read from old
    // to new. The left join keeps messages whose sender is gone, with an empty name. Anyone but
    // the thread's owner is shown behind the name of the support.
    const newest = await store.all<SupportMessage>(sql`SELECT supportMessage.id, body,
        CASE WHEN senderId IS NULL THEN '' WHEN senderId = ${thread.userId} THEN ${memberName}
          ELSE ${`${SUPPORT_NAME} · `} || ${shownName} END AS senderName
      FROM supportMessage LEFT JOIN user ON user.id = senderId
      WHERE threadId = ${thread.id} ORDER BY supportMessage.id DESC LIMIT ${MOST_SHOWN}`);
    return { messages: newest.reverse(), isStaffView: viewer.isAdmin, status: thread.status };
  });

  app.post<OfThread>(`${SUPPORT}/:id`, async (request) => {
    const { viewer, params, body } = request;
    const asked = read(change, body);
    // The result is the id of the message, which a later try gets as `earlier`. A change of status
    // has no message and gives undefined.
    await once<string | undefined>(store, attemptOf(request, 'support', asked), async (earlier) => {
      // Access is checked before anything is written, for both actions.
      const thread = await threadFor(store, viewer, params.id);
      if (asked.action === 'send') {
        if (await rewrite(house, thread, viewer.id, earlier, asked.body)) return earlier;
        await refuseFlood(store, thread.id, viewer.id);
        return write(house, thread, viewer.id, asked.body);
      }
      // A member has no need of this to reopen a thread, since writing in it does so.
      if (!viewer.isAdmin) throw new Refusal(403, 'Only the staff can resolve or reopen a conversation.');
      await store.run(sql`UPDATE supportThread SET status = ${asked.status} WHERE id = ${thread.id}`);
    });
    // It may be open on a member's other device, too, or before others of the staff, who would answer it a second time.
    signalNews(house, 'inbox', viewer.isAdmin ? await staffOf(store) : [viewer.id]);
    return { ok: true };
  });
}

/**
 * Goes through `write`, so statuses and notifications come about as they would from real messages.
 * The first thread ends with an answer and the second with a question, so only the second is
 * waiting for the staff.
 */
async function demo(house: House, ids: DemoIds) {
  const answered = await threadOf(house.store, ids.maya_rose);
  await write(house, answered, ids.maya_rose, 'Can I keep my city off my profile?');
  await write(house, answered, ids.zemb_house, 'You can: zemb://settings/privacy has a switch for it.');
  await write(house, await threadOf(house.store, ids.hind_s), ids.hind_s, 'كيف أغيّر اسم المستخدم؟');
}

export const support: Area = {
  tables,
  routes,
  demo,
  // Makes up for admins who were not told of a waiting thread. The statement skips notifications
  // that exist already, so it can run at each start. Nothing keeps running, so the returned
  // function has nothing to do.
  async start({ store }) {
    await store.note(tellOfWaiting);
    return () => {};
  },
};
