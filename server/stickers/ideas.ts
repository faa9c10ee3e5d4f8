/** Pictures that members would like as stickers. Whoever reviews them sets their status. */

import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { StickerIdeaFields } from '@/core/uploads';
import { english } from '@/design/sentence';
import {
  LONGEST_CAPTION,
  STICKER_IDEAS,
  type StickerIdea,
  type StickerIdeaList,
} from '@/support/stickerIdeas';
import { clock } from '../base/clock';
import type { DemoIds, House } from '../base/house';
import { attemptOf, once } from '../base/once';
import { notFound, Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import { newId, type Store } from '../base/store';
import { type FileKind, keepFiles } from '../files/files';
import { receiveFile } from '../files/receive';
import { tellFor } from '../support';

/**
 * `status` has a default because a new idea is inserted without one. The index serves the
 * questions asked per member: how many are waiting, and the list in order of id.
 */
export const ideaTable = `
  CREATE TABLE stickerIdea (
    id TEXT PRIMARY KEY,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    url TEXT NOT NULL,
    caption TEXT,
    status TEXT NOT NULL DEFAULT 'pending',
    createdAt TEXT NOT NULL
  );
  CREATE INDEX stickerIdeasOf ON stickerIdea (userId, id);
`;

/**
 * Ties a picture to its idea: it lasts as long as the row does, whatever the status, so an
 * accepted or declined idea keeps its picture too.
 */
export const ideaPictures: FileKind = {
  name: 'stickerIdea',
  media: ['photo'],
  lasts: (id) => sql`EXISTS (SELECT 1 FROM stickerIdea WHERE stickerIdea.id = ${id})`,
  // An admin passes by the first half alone; anybody else needs to own the idea.
  seenBy: (viewer, id) => sql`${viewer.isAdmin}
    OR EXISTS (SELECT 1 FROM stickerIdea WHERE stickerIdea.id = ${id} AND stickerIdea.userId = ${viewer.id})`,
};

/**
 * Also sent to the app as `limit` and named in the refusal, so all three stay in step.
 */
const MOST_WAITING = 3;
const MOST_LISTED = 50;

const form = schemaOf<StickerIdeaFields>()(
  z.object({
    caption: z.string().trim().max(LONGEST_CAPTION, 'This caption is too long.').default(''),
  }),
);

/**
 * Only pending ideas take up room; accepted and declined ones do not count. With two waiting there
 * is room, with three there is none.
 */
async function hasRoom(store: Store, userId: string): Promise<boolean> {
  const waiting = await store.all(
    sql`SELECT 1 FROM stickerIdea WHERE userId = ${userId} AND status = 'pending'`,
  );
  return waiting.length < MOST_WAITING;
}

async function needRoom(store: Store, userId: string) {
  if (await hasRoom(store, userId)) return;
  throw new Refusal(
    409,
    english('You have {count} suggestions waiting. Withdraw one to send another.', { count: MOST_WAITING }),
  );
}

export function ideaRoutes(app: FastifyInstance, house: House) {
  const { store } = house;

  // Deletes nothing unless id, owner and pending status all fit, so another member's idea or one
  // already decided stays. An undefined id, as on a first try, is bound as NULL and equals no row.
  const withdraw = (id: string | undefined, ownerId: string) =>
    store.run(sql`DELETE FROM stickerIdea WHERE id = ${id} AND userId = ${ownerId} AND status = 'pending'`);

  app.get(STICKER_IDEAS, async ({ viewer }): Promise<StickerIdeaList> => {
    const canSend = await hasRoom(store, viewer.id);
    // The comparison gives 0 for pending and 1 for the rest, so waiting ideas come first and,
    // within each group, the newest. Beyond 50 the oldest decided ones drop out.
    const items = await store.all<StickerIdea>(sql`SELECT id, caption, status FROM stickerIdea
      WHERE userId = ${viewer.id} ORDER BY status != 'pending', id DESC LIMIT ${MOST_LISTED}`);
    return { canSend, reason: canSend ? '' : 'limit', limit: MOST_WAITING, items };
  });

  app.post(STICKER_IDEAS, async (request) => {
    const ownerId = request.viewer.id;
    // The caption arrives in the same form as the picture, so it can be checked only once the file
    // has been received.
    const { url, fields } = await receiveFile(request, house, 'photo');
    const { caption } = read(form, fields);
    await once<string>(store, attemptOf(request, 'stickerIdea', [caption, url]), async (earlier) => {
      const id = newId();
      // This has to come before the room is counted. When a changed try replaces one of three
      // waiting ideas, two are left and the new one fits; the other way round it would be refused.
      await withdraw(earlier, ownerId);
      await needRoom(store, ownerId);
      // An empty caption is stored as NULL, so the list has one value for "none". The status is
      // left to the default of the table.
      await store.run(sql`INSERT INTO stickerIdea (id, userId, url, caption, createdAt)
        VALUES (${id}, ${ownerId}, ${url}, ${caption || null}, ${clock.date()})`);
      // Comes after the insert, because `lasts` looks for the row of the idea.
      await keepFiles(store, ideaPictures, { id, ownerId }, [url]);
      // The words are the same for every idea, so `tellSupport` adds no second message within the
      // hour while the thread is open and this one is still its newest.
      await tellFor(house, request.viewer, ['I am suggesting a sticker.', 'أقترح ستكر.']);
      return id;
    });
    return { ok: true };
  });

  app.delete(STICKER_IDEAS, async (request) => {
    const { id } = read(z.object({ id: z.string() }), request.query);
    // The number of deleted rows is not looked at. What decides is whether the row is still there
    // afterwards: then it belongs to somebody else or has been decided, and the answer is a 404.
    await withdraw(id, request.viewer.id);
    // One that is gone was withdrawn by an earlier try, whose answer was lost.
    if (await store.get(sql`SELECT 1 FROM stickerIdea WHERE id = ${id}`))
      throw notFound('This suggestion is no longer waiting.');
    return { ok: true };
  });
}

/**
 * Writes the rows directly, so neither the limit nor the message to the staff applies. There is at
 * least one idea of each status to look at.
 */
export function demoIdeas({ store }: House, ids: DemoIds) {
  const ideas = [
    ['layla_n', 'camel', 'A camel that has had enough', 'accepted'],
    ['layla_n', 'rain', null, 'declined'],
    ['layla_n', 'coffee', 'First coffee, then talk', 'pending'],
    ['noura_k', 'tent', 'كشتة', 'pending'],
  ] as const;
  return store.batch(
    ideas.map(
      ([username, picture, caption, status]) =>
        sql`INSERT INTO stickerIdea (id, userId, url, caption, status, createdAt) VALUES (${newId()},
          ${ids[username]}, ${`/uploads/demo/stickers/${picture}.webp`}, ${caption}, ${status}, ${clock.date()})`,
    ),
  );
}
