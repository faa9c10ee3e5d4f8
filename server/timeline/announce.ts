import type { House } from '../base/house';
import { sql } from '../base/sql';
import { notifyMentioned } from '../notifications/mentions';
import { notify } from '../notifications/notify';
import { isOn } from '../profiles/settings';
import { addPost, type NewPost } from './posts';

/** Adds a post and tells of it, each person once: those tagged, those named, and those who asked for its author's posts. */
export function publishPost(house: House, post: NewPost): Promise<string> {
  const { store } = house;
  return store.transaction(async () => {
    const postId = await addPost(store, post);
    const deed = { actorId: post.authorId, postId };
    const tagged = post.details?.taggedUserIds ?? [];
    // A shared card tags the author of the post that it shows.
    await notify(house, {
      ...deed,
      type: post.details?.title === 'rezemb' ? 'post_rezemb' : 'tag',
      to: tagged,
    });
    const named = await notifyMentioned(house, { ...deed, text: post.body ?? '', except: tagged });
    if (post.chainId) return postId;
    const waiting = await store.all<{ userId: string }>(
      sql`SELECT userId FROM postAlert WHERE authorId = ${post.authorId} AND ${isOn(sql`postAlert.userId`, 'postAlerts')}`,
    );
    const told = new Set([...tagged, ...named]);
    const to = waiting.map(({ userId }) => userId).filter((userId) => !told.has(userId));
    await notify(house, { ...deed, type: 'post_alert', to });
    return postId;
  });
}
