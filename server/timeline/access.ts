import { type Sql, sql } from '../base/sql';
import type { Viewer } from '../base/viewer';
import { blockedBetween } from '../people/blocks';

/**
 * Whether somebody may see a post, as a condition for any query over `post`. Nothing else decides it: pages,
 * single posts, reactions, photos and viewers all ask here.
 */
export function visibleTo({ id, gender, isPrime }: Pick<Viewer, 'id' | 'gender' | 'isPrime'>): Sql {
  const isFriend = sql`EXISTS (SELECT 1 FROM friendship WHERE userId = ${id} AND friendId = post.authorId)`;
  const isMan = gender === 'male';
  const isWoman = gender === 'female';
  // A re-post shows its original's words, so it goes with them.
  const originalStands = sql`(post.rezembOf IS NULL OR EXISTS (SELECT 1 FROM post AS original
    WHERE original.id = post.rezembOf AND original.deletedAt IS NULL AND original.hidden = 0
      AND original.audience IN ('friends', 'everyone') AND NOT ${blockedBetween(id, sql`original.authorId`)}))`;
  return sql`(post.deletedAt IS NULL AND ${originalStands} AND (post.authorId = ${id} OR (
    post.hidden = 0
    AND NOT ${blockedBetween(id, sql`post.authorId`)}
    AND CASE post.audience
      WHEN 'everyone' THEN 1
      WHEN 'friends' THEN ${isFriend}
      WHEN 'inner_circle' THEN EXISTS
        (SELECT 1 FROM friendship WHERE userId = post.authorId AND friendId = ${id} AND innerCircle = 1)
      WHEN 'lock' THEN EXISTS
        (SELECT 1 FROM postRecipient WHERE chainId = post.chainId AND userId = ${id})
      WHEN 'primes' THEN ${isPrime}
      WHEN 'men_only' THEN ${isMan} AND ${isFriend}
      WHEN 'men_only_public' THEN ${isMan}
      WHEN 'girls_only' THEN ${isWoman} AND ${isFriend}
      WHEN 'girls_only_public' THEN ${isWoman}
      ELSE 0
    END)))`;
}
