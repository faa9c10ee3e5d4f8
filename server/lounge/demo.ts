/*
 * Fills the lounge for a demo with members, posts, votes, replies and one hidden command, all in
 * one batch of inserts. Members go in first, because posts are read joined with loungeMember, and
 * an author without a row there would stay unseen. Ages are hours before the moment of seeding.
 * The points stand as written: no vote or stake of a demo post changes them.
 */
import { clock, HOUR } from '../base/clock';
import type { DemoIds, House } from '../base/house';
import { sql } from '../base/sql';
import { newId } from '../base/store';
import { TIME_TO_PROVE } from './points';

/**
 * By points alone, 520 reaches root, 140 wizard, 65 and 30 hacker; the other three stay users.
 */
const MEMBERS = {
  tariq_b: 520,
  clara_mint: 140,
  jonas_reed: 65,
  omar_dunes: 30,
  sami_waves: 15,
  yousef_q: 12,
  zemb_house: 10,
};

type Name = keyof typeof MEMBERS;

interface DemoPost {
  by: Name;
  hoursAgo: number;
  body: string;
  /**
   * How many members other than the author vote +1, taken in the order of MEMBERS. Seven members
   * can give 6 at most.
   */
  votes: number;
  stake?: number;
  pinned?: boolean;
  /**
   * Each is dated an hour after the one before, so a post needs more hours of age than it has
   * replies.
   */
  replies?: [Name, string][];
}

/** Oldest first. */
const POSTS: DemoPost[] = [
  {
    by: 'zemb_house',
    hoursAgo: 90,
    body: 'House rules: a post has a day to reach +5, or it is gone. Stake points if you are sure. And try `cat .drop`.',
    votes: 6,
    pinned: true,
  },
  {
    by: 'clara_mint',
    hoursAgo: 40,
    body: 'Which files change most in a repository:\n```\ngit log --format= --name-only | sort | uniq -c | sort -rn | head\n```',
    votes: 5,
    stake: 5,
    replies: [
      ['jonas_reed', 'Ours is the lock file, by a mile.'],
      ['tariq_b', 'Add `--since=1.year` or the past drowns everything.'],
    ],
  },
  { by: 'tariq_b', hoursAgo: 7, body: 'أول قاعدة في تتبّع الأخطاء: اقرأ رسالة الخطأ لآخرها.', votes: 4 },
  { by: 'omar_dunes', hoursAgo: 2, body: 'Tabs. I will not be taking questions.', votes: 1, stake: 3 },
];

export function demo({ store }: House, ids: DemoIds) {
  const names = Object.keys(MEMBERS) as Name[];
  const ago = (hours: number) => clock.now() - hours * HOUR;
  return store.batch([
    ...names.map(
      (name) => sql`INSERT INTO loungeMember (userId, points) VALUES (${ids[name]}, ${MEMBERS[name]})`,
    ),
    ...POSTS.flatMap(({ by, hoursAgo, body, votes, stake = 0, pinned = false, replies = [] }) => {
      const id = newId();
      // A post older than its day is stored like a proven one, without expiry: 40 hours ago gives
      // null, 7 hours ago leaves 17 hours to go.
      const expiresAt = ago(hoursAgo) + TIME_TO_PROVE;
      const voters = names.filter((name) => name !== by).slice(0, votes);
      return [
        sql`INSERT INTO loungePost (id, authorId, body, stake, pinned, createdAt, expiresAt) VALUES (${id}, ${ids[by]},
          ${body}, ${stake}, ${pinned}, ${new Date(ago(hoursAgo))}, ${expiresAt > clock.now() ? new Date(expiresAt) : null})`,
        ...voters.map(
          (name) => sql`INSERT INTO loungeVote (postId, userId, value) VALUES (${id}, ${ids[name]}, 1)`,
        ),
        ...replies.map(
          ([name, reply], place) => sql`INSERT INTO loungePost (id, authorId, parentId, body, createdAt)
            VALUES (${newId()}, ${ids[name]}, ${id}, ${reply}, ${new Date(ago(hoursAgo - place - 1))})`,
        ),
      ];
    }),
    sql`INSERT INTO loungeDrop (command, authorId, clue, response, createdAt) VALUES ('coffee', ${ids.tariq_b},
      'It goes in, and code comes out.', 'Brewing… done. Dates are on the table.', ${clock.date()})`,
  ]);
}
