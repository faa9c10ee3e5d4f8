/** Points, badges and the history of a person, counted from what stands in the store: what is undone counts no more. */
import { setImmediate as pause } from 'node:timers/promises';
import { utcDay } from '@/core/time/dates';
import { type Pair, sentence } from '@/design/sentence';
import type { ProfileSectionPage } from '@/profile/profile';
import { clock, MINUTE } from '../base/clock';
import { type House, perHouse } from '../base/house';
import { anyOf, type Sql, sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { IS_FOR_OTHERS, isCountedFor } from '../timeline/access';
import type { Person } from './person';

/**
 * `points` is what one row earns. `detail` holds the English words first and the Arabic second, as
 * `activityOf` picks them by index.
 */
interface DeedKind {
  points: number;
  detail: Pair;
  /** Its rows, each with `id`, `userId` and `createdAt`. */
  rows: Sql;
}

/** What nobody else may read earns nothing, for others see what was earned. */
const WRITTEN = sql`SELECT id, authorId AS userId, createdAt FROM post WHERE deletedAt IS NULL AND ${IS_FOR_OTHERS}`;

/**
 * A new entry is counted in points, ranks and activity without further change. `WRITTEN` ends
 * inside its WHERE clause, so the kinds can be added with AND. The lists of kinds must not
 * overlap, or one post would earn twice.
 */
const DEEDS = {
  post: {
    points: 5,
    detail: ['Shared a moment', 'شاركت زمبة'],
    rows: sql`${WRITTEN} AND kind IN ('post', 'sticker', 'voice_note', 'character_quote') AND rezembOf IS NULL`,
  },
  photo: {
    points: 5,
    detail: ['Shared a photo', 'شاركت صورة'],
    rows: sql`${WRITTEN} AND kind IN ('photo', 'video')`,
  },
  wake_up: { points: 1, detail: ['Woke up', 'صحيت'], rows: sql`${WRITTEN} AND kind = 'sleep_end'` },
  comment: {
    points: 2,
    detail: ['Wrote a comment', 'كتبت تعليق'],
    rows: sql`SELECT id, userId, createdAt FROM comment WHERE deletedAt IS NULL`,
  },
  reaction: {
    points: 1,
    detail: ['Reacted to a post', 'تفاعلت مع زمبة'],
    rows: sql`SELECT postId AS id, userId, createdAt FROM reaction`,
  },
  friendship: {
    points: 3,
    detail: ['Made a friend', 'كسبت صديق'],
    rows: sql`SELECT friendId AS id, userId, since AS createdAt FROM friendship`,
  },
} satisfies Record<string, DeedKind>;
type DeedType = keyof typeof DEEDS;

/** All that is asked of the rows above stands in these, so that the tables themselves are left alone. */
export const deedIndexes = `
  CREATE INDEX written ON post (authorId, kind, rezembOf, createdAt, hidden, audience, chainId) WHERE deletedAt IS NULL;
  CREATE INDEX commented ON comment (userId, createdAt, deletedAt);
  CREATE INDEX reacted ON reaction (userId, createdAt);
`;

/**
 * Deed and threshold together make the badge's id, so a deed may have several thresholds, as
 * `post` has 1 and 50, but no threshold twice.
 */
const BADGES: { deed: DeedType; threshold: number; name: Pair; description: Pair }[] = [
  {
    deed: 'post',
    threshold: 1,
    name: ['First word', 'أول كلمة'],
    description: ['Share a moment', 'شارك زمبة'],
  },
  {
    deed: 'post',
    threshold: 50,
    name: ['Storyteller', 'حكواتي'],
    description: ['Share 50 moments', 'شارك ٥٠ زمبة'],
  },
  {
    deed: 'photo',
    threshold: 10,
    name: ['Good eye', 'عين فنان'],
    description: ['Share 10 photos', 'شارك ١٠ صور'],
  },
  {
    deed: 'comment',
    threshold: 25,
    name: ['Good company', 'راعي سوالف'],
    description: ['Write 25 comments', 'اكتب ٢٥ تعليق'],
  },
  {
    deed: 'reaction',
    threshold: 10,
    name: ['Warm heart', 'قلب طيب'],
    description: ['React to 10 posts', 'تفاعل مع ١٠ زمبات'],
  },
  {
    deed: 'friendship',
    threshold: 5,
    name: ['Full table', 'مجلس عامر'],
    description: ['Make 5 friends', 'اكسب ٥ أصدقاء'],
  },
  {
    deed: 'wake_up',
    threshold: 7,
    name: ['Well rested', 'شبعان نوم'],
    description: ['Wake up 7 times', 'اصحَ ٧ مرات'],
  },
];

const SHOWN_ACTIVITY = 100;

/** How long a look at everybody's points holds. It takes one at all that was ever written. */
const STANDINGS_HOLD = MINUTE;

type Points = Map<string, number>;

/**
 * `at` is a reading of `performance.now()`, not a date, and means nothing until `points` is set.
 */
const standingsOf = perHouse(() => ({ at: 0, points: undefined as Promise<Points> | undefined }));

/**
 * Goes through people one by one, with writes possible in between, so the result is not a picture
 * of a single moment.
 */
async function countPoints(store: Store): Promise<Points> {
  const all: Points = new Map();
  for (const { id } of await store.all<{ id: string }>(sql`SELECT id FROM user`)) {
    // Builds one sum in SQL with a subquery for each kind of deed. Two posts and three comments
    // make 2 * 5 + 3 * 2 = 16.
    const sum = Object.values(DEEDS).reduce(
      (before, { points, rows }) =>
        sql`${before} + ${points} * (SELECT count(*) FROM (${rows}) WHERE userId = ${id})`,
      sql`0`,
    );
    all.set(id, (await store.get<{ points: number }>(sql`SELECT ${sum} AS points`))!.points);
    // Whoever waits for something else has a turn: a count of everybody's at once would take too long for that.
    await pause();
  }
  return all;
}

/**
 * Holds the promise and not its result, so those who ask while a count is running wait for that
 * one instead of starting another.
 */
function everybodysPoints(house: House): Promise<Points> {
  const held = standingsOf(house);
  const now = performance.now();
  if (!held.points || now - held.at > STANDINGS_HOLD) {
    const points = countPoints(house.store);
    Object.assign(held, { at: now, points });
    // A failed count is let go, so that the next to ask starts afresh. Those already waiting on it
    // still get the error.
    points.catch(() => Object.assign(held, { points: undefined }));
  }
  return held.points as Promise<Points>;
}

/**
 * Strangers see it as it was when the day began, or it would tell them when somebody wakes up and writes to friends.
 */
export async function statsOf(
  house: House,
  viewer: Viewer,
  { id: userId, isOwn, friendStatus }: Person,
  arabic: boolean,
): Promise<ProfileSectionPage> {
  const { store } = house;
  // What they did under a post tells of it, too, be it their own or another's.
  const isLeftOut = sql`NOT ${isCountedFor(viewer)} AND ${!isOwn}`;
  // Gathers the ids of posts and comments in one list, to be held against the `id` of each deed. A
  // reaction goes by its post's id, just as in `DEEDS`. On one's own profile `isLeftOut` is false
  // and nothing is withheld.
  const withheld = await store.all<{ id: string }>(sql`
    SELECT id FROM post WHERE authorId = ${userId} AND ${isLeftOut}
    UNION ALL SELECT postId FROM reaction JOIN post ON post.id = postId WHERE userId = ${userId} AND ${isLeftOut}
    UNION ALL SELECT comment.id FROM comment JOIN post ON post.id = postId WHERE userId = ${userId} AND ${isLeftOut}`);
  const isPast = isOwn || friendStatus === 'friends' ? sql`1` : sql`createdAt < ${utcDay(clock.now())}`;
  const isCounted = sql`id NOT IN ${anyOf(withheld.map(({ id }) => id))} AND ${isPast}`;
  // Count and badge dates both build on this, so they leave out the same deeds.
  const own = (deed: DeedType) => sql`FROM (${DEEDS[deed].rows}) WHERE userId = ${userId} AND ${isCounted}`;
  const done = {} as Record<DeedType, number>;
  for (const deed of Object.keys(DEEDS) as DeedType[])
    done[deed] = (await store.get<{ count: number }>(sql`SELECT count(*) AS count ${own(deed)}`))!.count;
  // Three posts, one photo and four comments make 15 + 5 + 8 = 28.
  const points = Object.entries(DEEDS).reduce(
    (sum, [deed, kind]) => sum + done[deed as DeedType] * kind.points,
    0,
  );
  // Only those with strictly more are ahead, so equals share a rank: 30, 20, 20 and 10 points rank
  // 1, 2, 2 and 4. The person's own entry is skipped, because it counts all their deeds and may
  // exceed what this viewer is shown.
  const ahead = [...(await everybodysPoints(house))].filter(
    ([id, theirs]) => id !== userId && theirs > points,
  );

  const badges = BADGES.map(async ({ deed, threshold, name, description }) => {
    // The deed that reached the threshold gives the date: for 10 it skips nine and takes the tenth
    // oldest. With too few deeds there is no row, and `earnedAt` stays undefined. Undoing an older
    // deed can therefore move the date or take the badge away.
    const earning = await store.get<{ createdAt: string }>(
      sql`SELECT createdAt ${own(deed)} ORDER BY createdAt LIMIT 1 OFFSET ${threshold - 1}`,
    );
    // Progress stops at the threshold, so 63 posts show as 50 of 50.
    return {
      id: `${deed}-${threshold}`,
      name: sentence(name, arabic),
      description: sentence(description, arabic),
      earnedAt: earning?.createdAt.slice(0, 10),
      progress: Math.min(done[deed], threshold),
      threshold,
    };
  });
  // Rank 0 stands for no rank, given to whoever has no points to show.
  return { rank: { rank: points > 0 ? ahead.length + 1 : 0, points }, badges: await Promise.all(badges) };
}

/**
 * Takes no viewer, so unlike `statsOf` it withholds nothing by who is looking and includes the
 * deeds of today.
 */
export async function activityOf(store: Store, userId: string, arabic: boolean): Promise<ProfileSectionPage> {
  // Each kind is cut to its newest hundred before they are joined, which loses nothing, as the
  // final hundred cannot hold more of one kind. The outer SELECT is needed because SQLite takes no
  // ORDER BY or LIMIT directly inside a part of a UNION.
  const latest = Object.entries(DEEDS)
    .map(
      ([
        type,
        { points, rows },
      ]) => sql`SELECT * FROM (SELECT id, ${type} AS type, ${points} AS points, createdAt
      FROM (${rows}) WHERE userId = ${userId} ORDER BY createdAt DESC LIMIT ${SHOWN_ACTIVITY})`,
    )
    .reduce((all, one) => sql`${all} UNION ALL ${one}`);
  const deeds = await store.all<{ id: string; type: DeedType; points: number; createdAt: string }>(
    sql`${latest} ORDER BY createdAt DESC LIMIT ${SHOWN_ACTIVITY}`,
  );
  // The type goes before the id because ids repeat between kinds: a post and a reaction to it
  // carry the same one.
  return {
    activity: deeds.map((deed) => ({
      ...deed,
      id: `${deed.type}-${deed.id}`,
      detail: DEEDS[deed.type].detail[Number(arabic)],
    })),
  };
}
