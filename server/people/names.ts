import { searchable } from '@/core/searchable';
import { sql } from '../base/sql';
import type { Store } from '../base/store';

/** What a person is called on screen, in a query that has the table `user`. */
export const shownName = sql`coalesce(nullif(user.displayName, ''), user.name)`;

const turningMarks = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

/** What shows nothing by itself, though it may shape its neighbours. */
const unseen = /[\s\u2800\p{Default_Ignorable_Code_Point}]/gu;

/**
 * A name stands in lines that others wrote: it must neither break them nor turn their direction, nor leave a gap there.
 */
export function inOneLine(name: string): string {
  const line = name
    .replace(turningMarks, '')
    .replace(/[\s\p{Cc}]+/gu, ' ')
    .trim();
  return line.replace(unseen, '') && line;
}

/** Names from before the search had its own form of them, or from before they had to show something in one line. */
export async function readyNames(store: Store): Promise<void> {
  const people = await store.all<{ id: string; displayName: string; searchName: string | null }>(
    sql`SELECT id, displayName, searchName FROM user WHERE displayName != ''`,
  );
  await store.batch(
    people.flatMap(({ id, displayName, searchName }) => {
      const name = inOneLine(displayName);
      const sought = searchable(name);
      if (name === displayName && sought === searchName) return [];
      return sql`UPDATE user SET displayName = ${name}, searchName = ${sought} WHERE id = ${id}`;
    }),
  );
}
