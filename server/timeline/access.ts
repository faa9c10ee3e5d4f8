import { type Sql, sql } from '../base/sql';
import type { Viewer } from '../base/viewer';
import { blockedBetween } from '../people/blocks';

export type Reader = Pick<Viewer, 'id' | 'gender' | 'isPrime'>;

/** Whether somebody belongs to the `audience` that the `authorId` of a table's row chose. */
export function inAudience({ id, gender, isPrime }: Reader, table: Sql, isRecipient: Sql): Sql {
  const isFriend = sql`EXISTS (SELECT 1 FROM friendship WHERE userId = ${id} AND friendId = ${table}.authorId)`;
  // Making an account private takes back what it once showed to everybody.
  const hasWithdrawn = sql`EXISTS (SELECT 1 FROM user AS author
    WHERE author.id = ${table}.authorId AND author.isPrivate AND NOT author.isAdmin)`;
  const isMan = gender === 'male';
  const isWoman = gender === 'female';
  return sql`CASE ${table}.audience
    WHEN 'everyone' THEN ${isFriend} OR NOT ${hasWithdrawn}
    WHEN 'friends' THEN ${isFriend}
    WHEN 'inner_circle' THEN EXISTS
      (SELECT 1 FROM friendship WHERE userId = ${table}.authorId AND friendId = ${id} AND innerCircle = 1)
    WHEN 'lock' THEN ${isRecipient}
    WHEN 'primes' THEN ${isPrime}
    WHEN 'men_only' THEN ${isMan} AND ${isFriend}
    WHEN 'men_only_public' THEN ${isMan}
    WHEN 'girls_only' THEN ${isWoman} AND ${isFriend}
    WHEN 'girls_only_public' THEN ${isWoman}
    ELSE 0
  END`;
}

/**
 * Whether somebody may see a post, as a condition for any query over `post`. Nothing else decides it: pages,
 * single posts, reactions, photos and viewers all ask here.
 */
export function visibleTo(viewer: Reader): Sql {
  const { id } = viewer;
  const isRecipient = sql`EXISTS (SELECT 1 FROM postRecipient WHERE chainId = post.chainId AND userId = ${id})`;
  const isAddressed = inAudience(viewer, sql`post`, isRecipient);
  // A re-post shows its original's words, so it goes with them.
  const originalStands = sql`(post.rezembOf IS NULL OR EXISTS (SELECT 1 FROM post AS original
    WHERE original.id = post.rezembOf AND original.deletedAt IS NULL AND original.hidden = 0
      AND original.audience IN ('friends', 'everyone') AND NOT ${blockedBetween(id, sql`original.authorId`)}))`;
  return sql`(post.deletedAt IS NULL AND ${originalStands} AND (post.authorId = ${id} OR (
    post.hidden = 0
    AND NOT ${blockedBetween(id, sql`post.authorId`)}
    AND ${isAddressed})))`;
}
