import { searchable } from '@/core/searchable';
import { sql } from '../base/sql';
import type { Store } from '../base/store';

/** What a person is called on screen, in a query that has the table `user`. */
export const shownName = sql`coalesce(nullif(user.displayName, ''), user.name)`;

/** Names from before the search had its own form of them. */
export async function readyNames(store: Store): Promise<void> {
  const people = await store.all<{ id: string; displayName: string }>(
    sql`SELECT id, displayName FROM user WHERE displayName IS NOT NULL AND searchName IS NULL`,
  );
  await store.batch(
    people.map(
      ({ id, displayName }) => sql`UPDATE user SET searchName = ${searchable(displayName)} WHERE id = ${id}`,
    ),
  );
}
