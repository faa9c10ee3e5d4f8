import { clock, HOUR } from '../base/clock';
import type { House } from '../base/house';
import { sql } from '../base/sql';
import { countWords } from '../files/allowance';
import { notifyMentioned } from '../notifications/mentions';
import { notify, toldOf, withdraw } from '../notifications/notify';
import { isOn } from '../profiles/settings';
import { addPost, type NewPost, rewritePost } from './posts';

/** Whoever hears of a thread hears of no more of its parts for so long. */
const TOGETHER = HOUR;

/**
 * Adds a post and tells of it, each person once: those tagged, those named, and those who asked for its author's
 * posts. One that was sent `earlier` is brought up to date in its place, and only new names are told.
 */
export function publishPost(house: House, post: NewPost, earlier?: string): Promise<string> {
  const { store } = house;
  return store.transaction(async () => {
    const isAgain = earlier !== undefined && (await rewritePost(store, earlier, post));
    if (!isAgain) await countWords(store, post.authorId);
    const postId = isAgain ? earlier : await addPost(store, post);
    const deed = { actorId: post.authorId, postId };
    const tagged = post.details?.taggedUserIds ?? [];
    // A shared card tags the author of the post that it shows.
    const type = post.details?.title === 'rezemb' ? 'post_rezemb' : 'tag';
    const told = isAgain ? await toldOf(store, { ...deed, type }) : [];
    for (const to of told) if (!tagged.includes(to)) await withdraw(house, { ...deed, type, to });
    await notify(house, { ...deed, type, to: tagged.filter((id) => !told.includes(id)) });
    const text = post.body ?? '';
    const named = await notifyMentioned(house, { ...deed, text, isNew: !isAgain, except: tagged });
    if (isAgain) return postId;
    const chainId = post.chainId ?? postId;
    // Parts that are added together are one piece of news.
    const isTold = sql`EXISTS (SELECT 1 FROM notification JOIN post ON post.id = notification.postId
      WHERE notification.userId = postAlert.userId AND actorId = postAlert.authorId AND chainId = ${chainId}
        AND deletedAt IS NULL AND type IN ('post_alert', 'tag', 'mention')
        AND notification.createdAt > ${new Date(clock.now() - TOGETHER)})`;
    const waiting = await store.all<{ userId: string }>(
      sql`SELECT userId FROM postAlert WHERE authorId = ${post.authorId} AND ${isOn(sql`postAlert.userId`, 'postAlerts')}
        AND NOT ${isTold}`,
    );
    const heard = new Set([...tagged, ...named]);
    const to = waiting.map(({ userId }) => userId).filter((userId) => !heard.has(userId));
    await notify(house, { ...deed, type: 'post_alert', about: chainId, to });
    return postId;
  });
}
