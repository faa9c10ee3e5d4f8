import { sql } from '../base/sql';
import { hiddenFrom } from './blocks';

/**
 * Who stands in a ranking that this person looks at, or in somebody else's list of followers, as a condition on `user`. A
 * private person is there for their friends alone, like all that their profile tells.
 */
export function isRankedFor(viewerId: string, scope: 'friends' | 'global') {
  const isKnown = sql`(user.id = ${viewerId}
    OR user.id IN (SELECT friendId FROM friendship WHERE friendship.userId = ${viewerId}))`;
  const isInScope = scope === 'friends' ? isKnown : sql`(user.isPrivate = 0 OR ${isKnown})`;
  return sql`(user.id NOT IN ${hiddenFrom(viewerId)} AND ${isInScope})`;
}
