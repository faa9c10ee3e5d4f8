import { clock, DAY } from '../base/clock';
import { sql } from '../base/sql';
import type { Store } from '../base/store';

/** Whoever deletes something reads that its content is kept in the deletion record. That is for so long, and not for good. */
const KEPT_FOR = 30 * DAY;

/** Empties what was deleted long ago, with all that was written under a deleted post. */
export function emptyDeleted(store: Store): Promise<unknown> {
  const isOver = sql`deletedAt < ${new Date(clock.now() - KEPT_FOR)}`;
  return store.batch([
    sql`UPDATE comment SET body = '', details = '{}' WHERE (body != '' OR details != '{}')
      AND (${isOver} OR postId IN (SELECT id FROM post WHERE ${isOver}))`,
    sql`UPDATE post SET body = '', words = '', details = '{}'
      WHERE ${isOver} AND (body != '' OR words != '' OR details != '{}')`,
  ]);
}
