import type { Link } from '@/inbox/destination';
import type { NotificationType } from '@/inbox/notification';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { anyOf, sql } from '../base/sql';
import { newId, type Store } from '../base/store';
import { viewerWithId } from '../base/viewer';
import { hiddenFrom, passesBlocks } from '../people/blocks';
import { devicesAwaiting, keepFor, ring, showOthers } from '../push/channel';
import { howToRing } from '../push/ringing';
import { isDeedShown, visibleTo } from '../timeline/access';
import { openApps, signalNews } from './news';

/** The words of a post or comment are not copied here: they are read when the entry is, so edits and deletions hold. */
export const tables = `
  CREATE TABLE notification (
    id TEXT PRIMARY KEY,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    actorId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    type TEXT NOT NULL,
    subject TEXT NOT NULL,
    postId TEXT REFERENCES post ON DELETE CASCADE,
    commentId TEXT REFERENCES comment ON DELETE CASCADE,
    content TEXT,
    link TEXT,
    times INTEGER NOT NULL DEFAULT 1,
    read INTEGER NOT NULL DEFAULT 0,
    createdAt TEXT NOT NULL
  );
  CREATE UNIQUE INDEX notificationOnce ON notification (actorId, type, subject, userId);
  CREATE INDEX inbox ON notification (userId, createdAt, id);
  CREATE INDEX notificationOfPost ON notification (postId, type, createdAt) WHERE postId IS NOT NULL;
  CREATE INDEX notificationOfComment ON notification (commentId) WHERE commentId IS NOT NULL;
`;

/** What happened. The same deed, done again, takes the place of its earlier entry. */
export interface Deed {
  /** A nudge at a table only rings the phone; it has no entry in the inbox. */
  type: NotificationType | 'table_nudge';
  actorId: string;
  /** Only those who may see this post are told, and only for as long as they may. */
  postId?: string;
  commentId?: string;
  /** The id of whatever else it is about: a conversation, a Poof, a table. */
  about?: string;
}

export interface News extends Deed {
  to: string | string[];
  /** A reaction's kind, or an excerpt. Never the text of a message. */
  content?: string;
  /** Where a tap leads, if not to the post or the actor. */
  link?: Link;
  /** Comes from a stranger, who is not to ring a phone again and again. */
  ringsOnce?: boolean;
  /** For the demo's past. */
  at?: Date;
}

const subjectOf = ({ about, commentId, postId }: Deed) => about ?? commentId ?? postId ?? '';

/** The same, by whomever. */
const likeOnesOf = (deed: Deed) => sql`type = ${deed.type} AND subject = ${subjectOf(deed)}`;

const entriesOf = (deed: Deed) => sql`actorId = ${deed.actorId} AND ${likeOnesOf(deed)}`;

async function mayHear(store: Store, userId: string, { postId, actorId }: Deed): Promise<boolean> {
  const reader = await viewerWithId(store, userId);
  if (!reader || !postId) return reader !== undefined;
  const isShown = sql`${visibleTo(reader)} AND ${isDeedShown(reader, sql`${actorId}`)}`;
  return (await store.get(sql`SELECT 1 FROM post WHERE id = ${postId} AND ${isShown}`)) !== undefined;
}

/**
 * The one way to tell people something. It joins the caller's transaction, and rings their devices after the commit.
 * Nobody hears of their own deeds, from somebody blocked (but for the support), or of a post that they may not see.
 */
export function notify(house: House, news: News): Promise<void> {
  const { store } = house;
  const { type, actorId, postId, commentId, link, at = clock.date() } = news;
  const content = type === 'dm_message' ? null : news.content;
  return store.transaction(async () => {
    const readers = await store.all<{ id: string }>(sql`SELECT id FROM user
      WHERE id IN ${anyOf([news.to].flat())} AND id != ${actorId}
        AND (${passesBlocks(type)} OR id NOT IN ${hiddenFrom(actorId)})`);
    for (const { id: userId } of readers) {
      if (!(await mayHear(store, userId, news))) continue;
      const earlier = await store.get<{ id: string; times: number; read: number }>(
        sql`SELECT id, times, read FROM notification WHERE ${entriesOf(news)} AND userId = ${userId}`,
      );
      const awaiting = earlier ? await devicesAwaiting(store, earlier.id) : [];
      if (earlier) await store.run(sql`DELETE FROM notification WHERE id = ${earlier.id}`);
      const times = earlier && !earlier.read ? earlier.times + 1 : 1;
      const id = newId();
      await store.run(sql`INSERT INTO notification
          (id, userId, actorId, type, subject, postId, commentId, content, link, times, createdAt)
        VALUES (${id}, ${userId}, ${actorId}, ${type}, ${subjectOf(news)}, ${postId}, ${commentId},
          ${content}, ${link}, ${times}, ${at})`);
      if (type !== 'table_nudge') signalNews(house, 'inbox', [userId]);
      if (earlier)
        await store.run(
          sql`UPDATE pushShown SET notificationId = ${id} WHERE notificationId = ${earlier.id}`,
        );
      const how = await howToRing(store, news, userId, earlier);
      if (how) await ring(house, userId, id, how === 'quietly', openApps(house, userId));
      else await keepFor(house, awaiting, id);
    }
  });
}

/** Takes back what was told of a deed that has been undone: from one person, or from all who were told. */
export async function withdraw(house: House, deed: Deed & { to?: string }): Promise<void> {
  const told = await house.store.all<{ id: string; userId: string }>(sql`DELETE FROM notification
    WHERE ${entriesOf(deed)} AND ${deed.to ? sql`userId = ${deed.to}` : sql`1`} RETURNING id, userId`);
  if (['reaction', 'dm_message'].includes(deed.type))
    for (const { id, userId } of told) await showOthers(house, userId, id, likeOnesOf(deed));
  signalNews(
    house,
    'inbox',
    told.map(({ userId }) => userId),
  );
}

/** Who was told of a deed. */
export async function toldOf(store: Store, deed: Deed): Promise<string[]> {
  const told = await store.all<{ userId: string }>(
    sql`SELECT userId FROM notification WHERE ${entriesOf(deed)}`,
  );
  return told.map(({ userId }) => userId);
}
