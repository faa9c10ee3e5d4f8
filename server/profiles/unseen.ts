import { sql } from '../base/sql';
import type { Store } from '../base/store';
import { isAskedBy } from '../messages/conversations';
import { hidesViews } from '../settings/settings';

/**
 * Whether somebody looks at a person's profile and posts without their hearing of it: whoever looks up who has written to
 * them was promised that it does not show, and staff who hide their views must not warn whom they look into.
 */
export const looksUnseen = async (store: Store, viewerId: string, personId: string): Promise<boolean> =>
  (await isAskedBy(store, viewerId, personId)) ||
  (await store.get(sql`SELECT 1 WHERE ${hidesViews(sql`${viewerId}`, personId)}`)) !== undefined;
