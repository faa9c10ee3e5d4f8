import { clock } from '../base/clock';
import { once } from '../base/once';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import { addPost } from './posts';

/** Marks those whose "joined" post was for everyone from the beginning, or has been opened since. */
const OPEN = 'open';

/** Tells of a new person, once. Everyone may see it: it is how people are found (`feed`). */
export const tellOfJoining = (store: Store, userId: string) =>
  once(store, { userId, action: 'join', key: OPEN }, () =>
    addPost(store, { authorId: userId, kind: 'joined', audience: 'everyone' }),
  );

/** These posts were for friends alone, who had found each other already. Whoever narrows theirs now keeps it so. */
export const openOldJoinings = (store: Store) =>
  store.batch([
    sql`UPDATE post SET audience = 'everyone' WHERE kind = 'joined' AND audience = 'friends'
      AND authorId NOT IN (SELECT userId FROM once WHERE action = 'join' AND key = ${OPEN})`,
    sql`INSERT OR IGNORE INTO once (userId, action, key, createdAt)
      SELECT authorId, 'join', ${OPEN}, ${clock.date()} FROM post WHERE kind = 'joined'`,
  ]);
