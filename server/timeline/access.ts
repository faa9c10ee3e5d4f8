import type { PostAudience } from '@/timeline/post';
import { clock, MINUTE } from '../base/clock';
import { anyOf, type Sql, sql } from '../base/sql';
import type { Viewer } from '../base/viewer';
import { blockedBetween, hiddenFrom } from '../people/blocks';
import { isOn } from '../profiles/settings';

/** How long before a prayer its row appears. */
export const BEFORE_PRAYER = 30 * MINUTE;

export type Reader = Pick<Viewer, 'id' | 'gender' | 'isPrime'>;

/** Audiences that reach nobody but friends. */
export const AMONG_FRIENDS: PostAudience[] = ['friends', 'inner_circle', 'lock', 'men_only', 'girls_only'];

/** Whether a post is for anybody but its author. */
export const IS_FOR_OTHERS = sql`(post.hidden = 0 AND (post.audience != 'lock'
  OR EXISTS (SELECT 1 FROM postRecipient WHERE chainId = post.chainId)))`;

/**
 * Whether a table's row is for the friend in `friendship`, of the audiences that reach nobody but friends. `isPicked` tells
 * whether its author has picked them.
 */
const isForFriend = (table: Sql, isPicked: Sql) => sql`CASE ${table}.audience
  WHEN 'friends' THEN 1
  WHEN 'inner_circle' THEN innerCircle
  WHEN 'lock' THEN ${isPicked}
  WHEN 'men_only' THEN (SELECT gender = 'male' FROM user WHERE id = friendId)
  WHEN 'girls_only' THEN (SELECT gender = 'female' FROM user WHERE id = friendId) END`;

const IS_PICKED = sql`EXISTS (SELECT 1 FROM postRecipient WHERE chainId = post.chainId AND userId = friendId)`;

/** The same for a post. */
export const IS_FOR_FRIEND = isForFriend(sql`post`, IS_PICKED);

/** Whether somebody who has seen a post is still among those it is for: a friendship may have ended since. */
export const isStillFor = (viewerId: Sql) => sql`(post.audience NOT IN ${anyOf(AMONG_FRIENDS)} OR EXISTS
  (SELECT 1 FROM friendship WHERE userId = post.authorId AND friendId = ${viewerId} AND ${IS_FOR_FRIEND}))`;

/** Making an account private takes back what it once showed to everybody. */
const hasWithdrawn = (authorId: Sql) => sql`EXISTS (SELECT 1 FROM user AS author
  WHERE author.id = ${authorId} AND author.isPrivate AND NOT author.isAdmin)`;

/** Whether a reader may learn that `userId` has met a post: they are mostly friends of its author, whom only friends know. */
export const mayKnow = ({ id }: Reader, userId: Sql) => sql`(${id} IN (post.authorId, ${userId})
  OR ${userId} = post.authorId AND NOT ${hasWithdrawn(sql`post.authorId`)}
  OR EXISTS (SELECT 1 FROM friendship WHERE friendship.userId = ${id} AND friendId = post.authorId))`;

/**
 * Whether a reader hears what `userId` did with a post: never of people who are hidden from them. "Joined" is for
 * everybody, so that people are found; but who has welcomed them there are their friends. And nobody leaves words under a
 * post that its author, for a block between the two, can neither read nor hide.
 */
export const isDeedShown = (reader: Reader, userId: Sql) =>
  sql`(${userId} NOT IN ${hiddenFrom(reader.id)} AND (post.kind != 'joined' OR ${mayKnow(reader, userId)})
    AND NOT ${blockedBetween(sql`post.authorId`, userId)})`;

/** Whether a post is for everyone, and its author has not taken that back. */
export const isForAll = (post: Sql) =>
  sql`(${post}.audience = 'everyone' AND NOT ${hasWithdrawn(sql`${post}.authorId`)})`;

/** The post that a re-post passes on, be it as a picture. */
export const originalOf = (post: Sql) => sql`coalesce(${post}.rezembOf, ${post}.pictureOf)`;

/** Whoever hides the first post of a thread hides it all, and what they add later. */
const isHidden = (post: Sql) => sql`(${post}.hidden OR ${post}.id != ${post}.chainId
  AND (SELECT first.hidden FROM post AS first WHERE first.id = ${post}.chainId))`;

/** Whether a post stands and is for all friends of its author, who may then pass it on. */
export const isForAllFriends = (post: Sql) =>
  sql`(${post}.deletedAt IS NULL AND NOT ${isHidden(post)} AND ${post}.audience IN ('friends', 'everyone'))`;

/**
 * Whether `holds` for all that a post passes on: a picture of a picture shows in it what that had passed on in its turn,
 * unless it `showsWordsAlone`.
 */
export const forAllPassedOn = (
  holds: (passing: Sql, original: Sql) => Sql,
) => sql`(${originalOf(sql`post`)} IS NULL
  OR (WITH RECURSIVE step (postId, originalId) AS (SELECT post.id, ${originalOf(sql`post`)}
      UNION SELECT original.id, original.pictureOf
        FROM step JOIN post AS passing ON passing.id = postId JOIN post AS original ON original.id = originalId
        WHERE original.pictureOf IS NOT NULL AND passing.details ->> 'showsWordsAlone' IS NULL)
    SELECT min(original.id IS NOT NULL AND ${holds(sql`passing`, sql`original`)})
    FROM step JOIN post AS passing ON passing.id = postId LEFT JOIN post AS original ON original.id = originalId))`;

/**
 * Whether a post may show what it passes on. That must stand, and whoever made the re-post must be able to read it; and it goes
 * beyond friends only where its author lets it. Its maker then keeps it, to narrow it or take it back.
 */
export const passesOn = ({ id }: Reader): Sql =>
  forAllPassedOn(
    (passing, original) => sql`${isForAllFriends(original)}
    AND ${original}.authorId NOT IN ${hiddenFrom(id)}
    AND NOT ${blockedBetween(sql`${original}.authorId`, sql`${passing}.authorId`)}
    AND NOT ${blockedBetween(sql`${original}.authorId`, sql`post.authorId`)}
    AND (${isForAll(original)} OR (${passing}.authorId = ${id} OR ${passing}.audience IN ${anyOf(AMONG_FRIENDS)})
      AND EXISTS (SELECT 1 FROM friendship WHERE userId = ${original}.authorId AND friendId = ${passing}.authorId))`,
  );

/** Whether somebody has written under a picture of another one's post, or gone on from there: that stays without it. */
const hasOwnWords = sql`(post.pictureOf IS NOT NULL
  AND (coalesce(post.continuedAt, post.editedAt) IS NOT NULL OR post.body != '' AND post.details ->> 'title' IS NULL))`;

/** Whether somebody belongs to the `audience` that the `authorId` of a table's row chose. */
export const inAudience = (
  { id, gender, isPrime }: Reader,
  table: Sql,
  isPicked: Sql,
) => sql`CASE ${table}.audience
  WHEN 'everyone' THEN NOT ${hasWithdrawn(sql`${table}.authorId`)}
    OR EXISTS (SELECT 1 FROM friendship WHERE userId = ${id} AND friendId = ${table}.authorId)
  WHEN 'primes' THEN ${isPrime}
  WHEN 'men_only_public' THEN ${gender === 'male'}
  WHEN 'girls_only_public' THEN ${gender === 'female'}
  ELSE EXISTS (SELECT 1 FROM friendship
    WHERE userId = ${table}.authorId AND friendId = ${id} AND ${isForFriend(table, isPicked)}) END`;

/**
 * Whether somebody may see a post, as a condition for any query over `post`. Nothing else decides it: pages,
 * single posts, reactions, photos and viewers all ask here.
 */
export function visibleTo(viewer: Reader): Sql {
  const { id } = viewer;
  const unseen = hiddenFrom(id);
  // "Now friends" names two people, to those who see both, and for as long as they are.
  const isOver = sql`(post.kind = 'friendship_started' AND (post.details ->> 'friendId' IN ${unseen} OR NOT EXISTS
    (SELECT 1 FROM friendship WHERE userId = post.authorId AND friendId = post.details ->> 'friendId')))`;
  // An arrival tells nothing but the city.
  const cityHidden = sql`(post.kind = 'travel_arrival' AND ${isOn(sql`post.authorId`, 'hideCity')})`;
  const prayerHasCome = sql`(post.kind IN ('ramadan_fajr', 'ramadan_maghrib')
    AND post.createdAt <= ${new Date(clock.latest() - BEFORE_PRAYER)})`;
  return sql`(post.deletedAt IS NULL AND NOT ${prayerHasCome} AND NOT ${isOver} AND (${passesOn(viewer)} OR ${hasOwnWords})
    AND (post.authorId = ${id} OR (
    NOT ${isHidden(sql`post`)}
    AND post.authorId NOT IN ${unseen}
    AND NOT ${cityHidden}
    AND ${inAudience(viewer, sql`post`, IS_PICKED)})))`;
}

/**
 * Whether a post counts in the numbers that a viewer is shown of its author. Whoever is left out of what is for a few sees
 * them without it, or they would tell that there is more.
 */
export const isCountedFor = (viewer: Reader) =>
  sql`(post.audience IN ('friends', 'everyone') OR ${visibleTo(viewer)})`;
