import { type Sql, sql } from '../base/sql';
import type { Store } from '../base/store';
import { askersOf } from '../messages/conversations';
import { hidesViews } from '../settings/settings';

/**
 * Whether somebody looks at a person's profile and posts without their hearing of it: whoever looks up who has written to
 * them was promised that it does not show, and staff who hide their views must not warn whom they look into. As a
 * condition, for which `personId` may be a column.
 */
export const isUnseenBy = (personId: Sql | string, viewerId: string): Sql =>
  sql`(${personId} IN ${askersOf(viewerId)} OR ${hidesViews(viewerId, personId)})`;

export const looksUnseen = async (store: Store, viewerId: string, personId: string): Promise<boolean> =>
  (await store.get(sql`SELECT 1 WHERE ${isUnseenBy(personId, viewerId)}`)) !== undefined;
