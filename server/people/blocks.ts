import { anyOf, type Sql, sql } from '../base/sql';
import type { Store } from '../base/store';

/** An id, or a column that holds one, named with its table: sql`comment.userId`. */
type Person = string | Sql;

/** Whether `one` has shut `other` out, as a condition. */
export const hasBlocked = (one: Person, other: Person) =>
  sql`EXISTS (SELECT 1 FROM block WHERE block.userId = ${one} AND block.blockedId = ${other})`;

/** A block hides two people from each other, whoever of them made it. */
export const blockedBetween = (one: Person, other: Person) =>
  sql`(${hasBlocked(one, other)} OR ${hasBlocked(other, one)})`;

/** What members and staff write to each other arrives, whoever of them has blocked whom. */
const OF_SUPPORT = ['support_request', 'support_reply'];
export const passesBlocks = (type: string | Sql) => sql`${type} IN ${anyOf(OF_SUPPORT)}`;

/** Everybody who is hidden from this person, for `userId NOT IN …`: by a block, or because their account is closed. */
export const hiddenFrom = (id: string) => sql`(SELECT block.blockedId FROM block WHERE block.userId = ${id}
  UNION ALL SELECT block.userId FROM block WHERE block.blockedId = ${id}
  UNION ALL SELECT closed.id FROM user AS closed WHERE closed.restricted = 1)`;

export async function isBlocked(store: Store, one: string, other: string): Promise<boolean> {
  return (await store.get(sql`SELECT 1 WHERE ${blockedBetween(one, other)}`)) !== undefined;
}
