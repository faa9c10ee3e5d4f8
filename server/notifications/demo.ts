/*
 * Builds the demo's inboxes from the reactions, comments, tags, shares and mentions already in the
 * store, so those must be seeded first. Marking as read comes last, since it reaches only
 * notifications that exist by then.
 */
import { clock, HOUR } from '../base/clock';
import type { House } from '../base/house';
import { sql } from '../base/sql';
import { notifyMentioned } from './mentions';
import { type News, notify } from './notify';

const STILL_NEW = 6 * HOUR;

/** Tells the demo's people what the others did with their posts; all but the latest they have read. */
export async function seedInboxes(house: House): Promise<void> {
  const { store } = house;
  // A UNION takes its column names from the first SELECT, so the later parts must keep to its
  // order: type, actor, receiver, post, comment, content, time.
  const deeds = await store.all<Omit<News, 'at'> & { at: string }>(sql`
    SELECT 'reaction' AS type, userId AS actorId, authorId AS "to", postId, NULL AS commentId,
      reaction.kind AS content, reaction.createdAt AS at FROM reaction JOIN post ON post.id = postId
    UNION ALL SELECT 'comment', userId, authorId, postId, comment.id, NULL, comment.createdAt
      FROM comment JOIN post ON post.id = postId
    UNION ALL SELECT 'tag', authorId, value, post.id, NULL, NULL, createdAt
      FROM post, json_each(details, '$.taggedUserIds')
    UNION ALL SELECT 'post_rezemb', shared.authorId, post.authorId, post.id, NULL, NULL, shared.createdAt
      FROM post AS shared JOIN post ON post.id = shared.rezembOf`);
  // Each keeps the time of its deed, or the cut at six hours below would find them all new.
  for (const deed of deeds) await notify(house, { ...deed, at: new Date(deed.at) });

  // The "@" is only a rough sieve; notifyMentioned works out which names are really meant.
  const naming = await store.all<{ actorId: string; postId: string; text: string; at: string }>(
    sql`SELECT authorId AS actorId, id AS postId, body AS text, createdAt AS at FROM post WHERE instr(body, '@')`,
  );
  for (const post of naming) await notifyMentioned(house, { ...post, at: new Date(post.at) });
  await store.run(
    sql`UPDATE notification SET read = 1 WHERE createdAt < ${new Date(clock.now() - STILL_NEW)}`,
  );
}
