import { clock } from '../base/clock';
import { once } from '../base/once';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import { addPost, type PostRow } from './posts';

/** Marks those whose "joined" post was for everyone from the beginning, or has been opened since. */
const OPEN = 'open';

/** Tells of a new person, once. Everyone may see it: it is how people are found (`feed`). */
export const tellOfJoining = (store: Store, userId: string) =>
  once(store, { userId, action: 'join', key: OPEN }, () =>
    addPost(store, { authorId: userId, kind: 'joined', audience: 'everyone' }),
  );

/** Whether a post stands in timelines and on profiles, and not in searches alone. */
export const IS_LISTED = sql`(post.details ->> 'isUnlisted' IS NULL)`;

/** Whoever has deleted that post is still found by their name, by one that stands nowhere else. */
export async function keepFindable(store: Store): Promise<void> {
  const lost = await store.all<Pick<PostRow, 'authorId' | 'audience'>>(sql`
    SELECT authorId, audience, max(createdAt) FROM post
    WHERE kind = 'joined' AND authorId IN (SELECT id FROM user WHERE birthDate IS NOT NULL)
    GROUP BY authorId HAVING count(*) = count(deletedAt)`);
  for (const { authorId, audience } of lost)
    await addPost(store, { authorId, kind: 'joined', audience, details: { isUnlisted: true } });
}

/** These posts were for friends alone, who had found each other already. Whoever narrows theirs now keeps it so. */
export const openOldJoinings = (store: Store) =>
  store.batch([
    sql`UPDATE post SET audience = 'everyone' WHERE kind = 'joined' AND audience = 'friends'
      AND authorId NOT IN (SELECT userId FROM once WHERE action = 'join' AND key = ${OPEN})`,
    sql`INSERT OR IGNORE INTO once (userId, action, key, createdAt)
      SELECT authorId, 'join', ${OPEN}, ${clock.date()} FROM post WHERE kind = 'joined'`,
  ]);
