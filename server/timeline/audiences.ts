import type { PostAudience } from '@/timeline/post';
import { Refusal } from '../base/refusal';
import { anyOf, type Sql, sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { hiddenFrom } from '../people/blocks';
import { featuresOf } from '../settings/settings';
import { AMONG_FRIENDS, isForAll, visibleTo } from './access';

/** Refuses an audience that the app does not offer this account. */
export async function checkAudience(store: Store, viewer: Viewer, audience: PostAudience): Promise<void> {
  if (audience === 'everyone' && viewer.isPrivate && !viewer.isAdmin) {
    throw new Refusal(422, 'Your account is private, so this post cannot go to everyone.');
  }
  if (audience === 'primes' && !viewer.isPrime) {
    throw new Refusal(422, 'Only members of Zemb Primes can post to them.');
  }
  const [, side] = /^(men|girls)_only/.exec(audience) ?? [];
  if (!side) return;
  const offered = (await featuresOf(store, viewer))[`audience_${audience}`];
  if (!(offered ?? viewer.gender === (side === 'men' ? 'male' : 'female'))) {
    throw new Refusal(422, 'You cannot post to this audience.');
  }
}

/**
 * A re-post of what is for friends goes no further than them, be it as a picture, for as long as that is there. `originalIds`
 * may name none.
 */
export async function checkReach(store: Store, originalIds: Sql, audience: PostAudience): Promise<void> {
  const isForFriends = sql`SELECT 1 FROM post AS original
    WHERE id IN (${originalIds}) AND deletedAt IS NULL AND NOT ${isForAll(sql`original`)}`;
  if (!AMONG_FRIENDS.includes(audience) && (await store.get(isForFriends)))
    throw new Refusal(422, 'The original is for friends, so your re-zemb can only be for friends too.');
}

/** Keeps the friends out of a list of people: a friendship may have ended while a post waited to be sent. */
export async function friendsAmong(store: Store, userId: string, ids: string[]): Promise<string[]> {
  if (ids.length === 0) return [];
  const friends = await store.all<{ friendId: string }>(
    sql`SELECT friendId FROM friendship WHERE userId = ${userId} AND friendId IN ${anyOf(ids)}`,
  );
  const held = new Set(friends.map(({ friendId }) => friendId));
  return [...new Set(ids)].filter((id) => held.has(id));
}

/** An Inner Circle is empty until its owner has starred a friend, which is easily overlooked, and once their account is closed. */
export async function checkCircle(store: Store, userId: string): Promise<void> {
  const starred = sql`SELECT 1 FROM friendship
    WHERE userId = ${userId} AND innerCircle = 1 AND friendId NOT IN ${hiddenFrom(userId)}`;
  if (!(await store.get(starred)))
    throw new Refusal(422, 'Your Inner Circle is empty. Star somebody in your list of friends first.');
}

/**
 * The friends whom a locked post is for. What was meant for some is not published for nobody without a word, nor for an
 * empty Inner Circle; only a correction is, for what it replaces may be open to more people.
 */
export async function recipientsOf(
  store: Store,
  userId: string,
  { audience, recipientIds }: { audience: PostAudience; recipientIds: string[] },
  isCorrection: boolean,
): Promise<string[]> {
  if (audience === 'inner_circle' && !isCorrection) await checkCircle(store, userId);
  if (audience !== 'lock') return [];
  const friends = await friendsAmong(store, userId, recipientIds);
  if (recipientIds.length > 0 && friends.length === 0 && !isCorrection)
    throw new Refusal(422, 'Nobody you picked is your friend any more. Choose again who can see it.');
  return friends;
}

/** A shared card tags the author of its post, who need not be a friend: anybody whose posts the sharer can read. */
export async function authorsAmong(store: Store, viewer: Viewer, ids: string[]): Promise<string[]> {
  const authors = await store.all<{ authorId: string }>(
    sql`SELECT DISTINCT authorId FROM post WHERE authorId IN ${anyOf(ids)} AND ${visibleTo(viewer)}`,
  );
  return authors.map(({ authorId }) => authorId);
}
