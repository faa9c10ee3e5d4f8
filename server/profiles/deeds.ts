/** Points, badges and the history of a person, counted from what stands in the store: what is undone counts no more. */
import { type Pair, sentence } from '@/design/sentence';
import type { ProfileSectionPage } from '@/profile/profile';
import { type Sql, sql } from '../base/sql';
import type { Store } from '../base/store';

interface DeedKind {
  points: number;
  detail: Pair;
  /** Its rows, each with `id`, `userId` and `createdAt`. */
  rows: Sql;
}

const WRITTEN = sql`SELECT id, authorId AS userId, createdAt FROM post WHERE deletedAt IS NULL`;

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

const ALL_DEEDS = Object.entries(DEEDS)
  .map(([type, { points, rows }]) => sql`SELECT *, ${type} AS type, ${points} AS points FROM (${rows})`)
  .reduce((all, one) => sql`${all} UNION ALL ${one}`);

/** Oldest first. */
const deedsOf = (store: Store, userId: string) =>
  store.all<{ id: string; type: DeedType; points: number; createdAt: string }>(
    sql`SELECT id, type, points, createdAt FROM (${ALL_DEEDS}) WHERE userId = ${userId} ORDER BY createdAt`,
  );

export async function statsOf(store: Store, userId: string, arabic: boolean): Promise<ProfileSectionPage> {
  const deeds = await deedsOf(store, userId);
  const points = deeds.reduce((sum, deed) => sum + deed.points, 0);
  const ahead = await store.all(
    sql`SELECT 1 FROM (${ALL_DEEDS}) GROUP BY userId HAVING sum(points) > ${points}`,
  );
  return {
    rank: { rank: points > 0 ? ahead.length + 1 : 0, points },
    badges: BADGES.map(({ deed, threshold, name, description }) => {
      const done = deeds.filter(({ type }) => type === deed);
      return {
        id: `${deed}-${threshold}`,
        name: sentence(name, arabic),
        description: sentence(description, arabic),
        earnedAt: done[threshold - 1]?.createdAt,
        progress: Math.min(done.length, threshold),
        threshold,
      };
    }),
  };
}

export async function activityOf(store: Store, userId: string, arabic: boolean): Promise<ProfileSectionPage> {
  const latest = (await deedsOf(store, userId)).slice(-SHOWN_ACTIVITY).reverse();
  return {
    activity: latest.map((deed) => ({
      ...deed,
      id: `${deed.type}-${deed.id}`,
      detail: DEEDS[deed.type].detail[Number(arabic)],
    })),
  };
}
