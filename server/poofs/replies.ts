/*
 * Serves the private replies to a Poof, kept as one thread for each pair of Poof and viewer.
 * Reading and writing both pass through `openThread`, which finds the author, loads the replies
 * oldest first and refuses whoever has no part in the thread. A post runs inside `once`: it either
 * rewrites the reply that an earlier attempt left or adds a new one through `addReply`, which
 * stores it, notifies the other side and signals the sender's own inbox.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { BOOFS, type BoofReplies, type BoofReply, LONGEST_REPLY, type SentBoofReply } from '@/poofs/boof';
import type { House } from '../base/house';
import { attemptOf, once } from '../base/once';
import { Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import { newId, type Store } from '../base/store';
import { type Viewer, viewerWithId } from '../base/viewer';
import { signalNews } from '../notifications/news';
import { notify } from '../notifications/notify';
import { isBlocked } from '../people/blocks';
import { boofFor, findBoof, hasSeen } from './boofs';
import type { BoofPath } from './viewing';

const LONGEST_THREAD = 500;

const userId = z.string().min(1).max(100);
const asked = z.object({ viewerId: userId });
const written = schemaOf<SentBoofReply>()(
  z.object({ threadViewerId: userId, text: z.string().trim().min(1).max(LONGEST_REPLY) }),
);

interface Thread {
  boofId: string;
  authorId: string;
  viewerId: string;
}

/** A thread is its viewer's to begin; the author can only answer. */
async function openThread(store: Store, asker: Viewer, boofId: string, viewerId: string) {
  const { authorId } = await boofFor(store, asker, boofId);
  const replies = await store.all<BoofReply>(sql`SELECT id, senderId, text FROM boofReply
    WHERE boofId = ${boofId} AND threadViewerId = ${viewerId} ORDER BY rowid`);
  // The author gets in only once the viewer has written something and while `isBlocked` finds
  // nothing between the two. Anybody else must be the very viewer whose thread is asked for, so
  // one viewer cannot read another's by changing `viewerId`.
  const belongs =
    asker.id === authorId
      ? replies.length > 0 && !(await isBlocked(store, authorId, viewerId))
      : asker.id === viewerId;
  if (!belongs) throw new Refusal(403, 'These replies are private.');
  return { thread: { boofId, authorId, viewerId }, replies };
}

/**
 * Checks nothing itself: the caller must have settled that `senderId` belongs to the thread. `at`
 * reaches only the notification, not the stored row.
 */
export async function addReply(house: House, thread: Thread, senderId: string, text: string, at?: Date) {
  const { boofId, authorId, viewerId } = thread;
  const id = newId();
  await house.store.run(sql`INSERT INTO boofReply (id, boofId, threadViewerId, senderId, text)
    VALUES (${id}, ${boofId}, ${viewerId}, ${senderId}, ${text})`);
  await notify(house, {
    type: 'boof_reply',
    actorId: senderId,
    about: boofId,
    to: senderId === authorId ? viewerId : authorId,
    content: text,
    link: `/boofs/${boofId}?viewer=${viewerId}`,
    at,
  });
  // Their other devices may have the thread open, too.
  signalNews(house, 'inbox', [senderId]);
  return id;
}

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  app.get<BoofPath>(`${BOOFS}/:id/replies`, async ({ viewer, params, query }): Promise<BoofReplies> => {
    const { viewerId } = read(asked, query);
    const { replies } = await openThread(store, viewer, params.id, viewerId);
    return { replies, photoVanished: await hasSeen(store, viewer.id, params.id) };
  });

  app.post<BoofPath>(`${BOOFS}/:id/replies`, async (request): Promise<{ reply: BoofReply }> => {
    const { viewer, params, body } = request;
    const reply = read(written, body);
    const { threadViewerId, text } = reply;
    // The key outlasts the Poof, so it keeps no words.
    const id = await once<string>(store, attemptOf(request, 'boofReply', reply), async (earlier) => {
      const { thread, replies } = await openThread(store, viewer, params.id, threadViewerId);
      // The thread holds the replies of both sides, so the id alone is not enough: the sender must
      // match too.
      const held = replies.find(({ id, senderId }) => id === earlier && senderId === viewer.id);
      if (held) {
        // The notification is found by its old words, so `held.text` must be what was read before
        // the change. A rewrite returns ahead of the checks below, and so still works in a full
        // thread.
        await store.batch([
          sql`UPDATE boofReply SET text = ${text} WHERE id = ${held.id}`,
          sql`UPDATE notification SET content = ${text} WHERE actorId = ${viewer.id} AND type = 'boof_reply'
            AND subject = ${params.id} AND content = ${held.text}`,
        ]);
        return held.id;
      }
      const reader = await viewerWithId(store, threadViewerId);
      // Of what the author answers, a former friend would hear, and could open nothing.
      if (!reader || !(await findBoof(store, reader, params.id)))
        throw new Refusal(409, 'They can no longer see this Poof.');
      // Replies of both sides count together: with 499 the next is taken as the 500th, with 500 it
      // is refused.
      if (replies.length >= LONGEST_THREAD) throw new Refusal(429, 'This Poof can take no more replies.');
      return addReply(house, thread, viewer.id, text);
    });
    return { reply: { id, senderId: viewer.id, text } };
  });
}

/** Keys from before held them. */
export const forgetOldWords = sql`UPDATE once SET answer = answer -> '$.reply.id'
  WHERE action = 'boofReply' AND answer ->> '$.reply' IS NOT NULL`;
