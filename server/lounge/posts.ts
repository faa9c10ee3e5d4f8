/*
 * Keeps the lounge's posts, replies and votes, and moves the points that hang on them. Posts and
 * replies share one table, told apart by parentId. Feeds and threads are read through rowsWhere,
 * which leaves out what has vanished or is hidden from the member, and voting, pinning, deleting
 * and replying look their post up the same way first. The expiry date doubles as the state of a
 * post: while it is set, the post is unproven. Points change in one batch with the post they
 * belong to.
 */
import {
  type LoungeFeed,
  type LoungePost,
  type LoungeVote,
  PROOF,
  type VoteValue,
} from '@/lounge/loungeTypes';
import { clock, HOUR, MINUTE } from '../base/clock';
import type { House } from '../base/house';
import { notFound, Refusal } from '../base/refusal';
import { type Sql, sql } from '../base/sql';
import { newId, type Store } from '../base/store';
import { signedAddress } from '../files/handOut';
import { hiddenFrom } from '../people/blocks';
import { earning, type Member, needRoot } from './members';
import { rankOf, type Standing, TIME_TO_PROVE, winnings } from './points';

export const postTables = `
  CREATE TABLE loungePost (
    id TEXT PRIMARY KEY,
    authorId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    parentId TEXT REFERENCES loungePost ON DELETE CASCADE,
    body TEXT NOT NULL,
    stake INTEGER NOT NULL DEFAULT 0,
    pinned INTEGER NOT NULL DEFAULT 0,
    createdAt TEXT NOT NULL,
    expiresAt TEXT
  );
  CREATE INDEX loungeThread ON loungePost (parentId, id);
  CREATE INDEX loungePostsOf ON loungePost (authorId, createdAt);
  CREATE TABLE loungeVote (
    postId TEXT NOT NULL REFERENCES loungePost ON DELETE CASCADE,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    value INTEGER NOT NULL,
    PRIMARY KEY (postId, userId)
  ) WITHOUT ROWID;
`;

const PAGE = 20;
const MOST_REPLIES = 200;
const POSTS_AN_HOUR = 60;
/** Later a stake is won or lost, and cannot be taken back by sending its post again. */
const TIME_TO_CORRECT = 15 * MINUTE;

/**
 * The points and isAdmin are the author's, for the rank. Here mine is the asking member's vote,
 * whereas the mine that shown puts on a post tells whether they wrote it.
 */
interface Row
  extends Standing,
    LoungeVote,
    Pick<LoungePost, 'id' | 'username' | 'name' | 'body' | 'createdAt'> {
  authorId: string;
  parentId: string | null;
  image: string | null;
  stake: number;
  pinned: number;
  /**
   * Set while a post still has to prove itself; null for a proven post and for a reply.
   */
  expiresAt: string | null;
  replyCount: number;
}

/** A pin holds an unproven post for as long as it is there. */
export const vanished = (now = clock.latest()) =>
  sql`(expiresAt IS NOT NULL AND expiresAt <= ${new Date(now)} AND NOT pinned)`;

/** What the member may see, newest first. */
const rowsWhere = (store: Store, member: Member, condition: Sql, most = 1) =>
  store.all<Row>(sql`WITH unseen AS ${hiddenFrom(member.id)}
    SELECT entry.*, username, name, image, isAdmin, points,
      (SELECT coalesce(sum(value), 0) FROM loungeVote WHERE postId = entry.id) AS score,
      (SELECT coalesce(sum(value), 0) FROM loungeVote WHERE postId = entry.id AND userId = ${member.id}) AS mine,
      (SELECT count(*) FROM loungePost AS reply WHERE reply.parentId = entry.id AND reply.authorId NOT IN unseen)
        AS replyCount
    FROM loungePost AS entry JOIN user ON user.id = authorId JOIN loungeMember ON loungeMember.userId = authorId
    WHERE ${condition} AND NOT ${vanished()} AND authorId NOT IN unseen ORDER BY entry.id DESC LIMIT ${most}`);

/**
 * Answers the same 404 for a post that is absent, vanished, hidden from the member or outside the
 * condition.
 */
async function rowOf(store: Store, member: Member, id: string, condition = sql`1`): Promise<Row> {
  const [row] = await rowsWhere(store, member, sql`entry.id = ${id} AND ${condition}`);
  if (!row) throw notFound('That post is gone.');
  return row;
}

/**
 * True of a post that starts a thread; this has nothing to do with the rank of root.
 */
const IS_ROOT = sql`entry.parentId IS NULL`;

const mayDelete = (member: Member, row: Row) => row.authorId === member.id || member.isRoot;

function shown(house: House, member: Member, row: Row): LoungePost {
  const { id, username, name, body, createdAt, parentId } = row;
  const post = {
    id,
    username,
    name,
    body,
    createdAt,
    avatarUrl: signedAddress(house, member.id, row.image) ?? undefined,
    rank: rankOf(row),
    mine: row.authorId === member.id,
    canDelete: mayDelete(member, row),
  };
  if (parentId) return { ...post, parentId };
  // A pinned post shows no expiry, though its date stays stored: unpinned after that date, it
  // vanishes at once.
  return {
    ...post,
    expiresAt: row.pinned ? undefined : (row.expiresAt ?? undefined),
    stake: row.stake,
    vote: { score: row.score, mine: row.mine },
    replyCount: row.replyCount,
    pinned: row.pinned === 1,
  };
}

const feedOf = (house: House, member: Member, rows: Row[], nextCursor?: string): LoungeFeed => ({
  posts: rows.map((row) => shown(house, member, row)),
  nextCursor,
  viewer: { rank: member.rank, canPin: member.isRoot, canAuthor: member.isRoot },
});

/** The pinned posts stand before the first page. */
export async function mainFeed(house: House, member: Member, before?: string): Promise<LoungeFeed> {
  const { store } = house;
  const pinned = before ? [] : await rowsWhere(store, member, sql`${IS_ROOT} AND pinned`, MOST_REPLIES);
  const isOlder = before ? sql`entry.id < ${before}` : sql`1`;
  // One row more than a page tells whether older posts follow. With 22 posts, 21 are read and 20
  // shown; the cursor is the 20th, and the next page takes the ids below it.
  const rows = await rowsWhere(store, member, sql`${IS_ROOT} AND NOT pinned AND ${isOlder}`, PAGE + 1);
  const nextCursor = rows.length > PAGE ? rows[PAGE - 1].id : undefined;
  return feedOf(house, member, [...pinned, ...rows.slice(0, PAGE)], nextCursor);
}

export async function thread(house: House, member: Member, id: string): Promise<LoungeFeed> {
  const root = await rowOf(house.store, member, id, IS_ROOT);
  const replies = await rowsWhere(house.store, member, sql`entry.parentId = ${id}`, MOST_REPLIES);
  return feedOf(house, member, [root, ...replies]);
}

interface Draft {
  body: string;
  parentId?: string;
  stake?: number;
}

/** `earlier` is the post that this one corrects. Answers the post's id. */
export async function publish(
  store: Store,
  member: Member,
  { body, parentId, stake = 0 }: Draft,
  earlier?: string,
): Promise<string> {
  // The parent must itself start a thread, so replies do not nest.
  if (parentId) await rowOf(store, member, parentId, IS_ROOT);
  if (parentId && stake) throw new Refusal(400, 'A reply carries no stake.');
  // Only the member's own post of the last 15 minutes can be corrected, and not once it is proven:
  // its stake has then been paid out, and a refund would pay it again. Otherwise the text becomes
  // a new post.
  const held = await store.get<{ id: string; stake: number }>(sql`SELECT id, stake FROM loungePost
    WHERE id = ${earlier} AND authorId = ${member.id} AND createdAt > ${new Date(clock.now() - TIME_TO_CORRECT)}
      AND (parentId IS NOT NULL OR expiresAt IS NOT NULL)`);
  // The old stake counts as free again: 4 points left and 3 staked allow a stake of up to 7.
  const points = member.points + (held?.stake ?? 0);
  if (stake > points) throw new Refusal(409, `You have only ${points} pts to stake.`);
  if (held) {
    // Only the difference moves: raising a stake from 3 to 6 costs 3 more. Id, votes and expiry
    // stay, so a correction wins no extra time.
    await store.batch([
      sql`UPDATE loungePost SET body = ${body}, stake = ${stake} WHERE id = ${held.id}`,
      earning(member.id, held.stake - stake),
    ]);
    return held.id;
  }
  // Replies count too; corrections do not, as they have returned above. With 60 posts in the last
  // hour, the next is refused.
  const lately = await store.all(
    sql`SELECT 1 FROM loungePost WHERE authorId = ${member.id} AND createdAt > ${new Date(clock.now() - HOUR)}`,
  );
  if (lately.length >= POSTS_AN_HOUR)
    throw new Refusal(429, 'You are going a little fast. Wait a moment, then try again.');
  const id = newId();
  const expiresAt = parentId ? null : new Date(clock.now() + TIME_TO_PROVE);
  await store.batch([
    sql`INSERT INTO loungePost (id, authorId, parentId, body, stake, createdAt, expiresAt)
      VALUES (${id}, ${member.id}, ${parentId}, ${body}, ${stake}, ${clock.date()}, ${expiresAt})`,
    earning(member.id, -stake),
  ]);
  return id;
}

/** A proof is for good, whatever is voted later. */
export async function vote(store: Store, member: Member, id: string, value: VoteValue): Promise<LoungeVote> {
  const post = await rowOf(store, member, id, IS_ROOT);
  if (post.authorId === member.id) throw new Refusal(403, 'You cannot vote on your own post.');
  // There is one row for each member and post, so voting again replaces the vote, and 0 takes it
  // back without deleting the row.
  await store.run(sql`INSERT INTO loungeVote (postId, userId, value) VALUES (${id}, ${member.id}, ${value})
    ON CONFLICT DO UPDATE SET value = excluded.value`);
  // The post was read before the write, so the member's old vote is taken out and the new one
  // added: 5 with a +1 of their own, changed to -1, gives 3.
  const score = post.score - post.mine + value;
  // No expiry means that the proof is already paid. The date matters for a pinned post, which
  // stays visible past its day but can no longer prove itself.
  if (score >= PROOF && post.expiresAt && Date.parse(post.expiresAt) > clock.now()) {
    // Clearing the expiry and paying belong together, since the cleared expiry is what keeps a
    // later vote from paying again.
    await store.batch([
      sql`UPDATE loungePost SET expiresAt = NULL WHERE id = ${id}`,
      earning(post.authorId, winnings(post.stake)),
    ]);
  }
  return { score, mine: value };
}

export async function pin(store: Store, member: Member, id: string, pinned: boolean) {
  needRoot(member);
  await rowOf(store, member, id, IS_ROOT);
  await store.run(sql`UPDATE loungePost SET pinned = ${pinned} WHERE id = ${id}`);
}

export async function remove(store: Store, member: Member, id: string) {
  if (!mayDelete(member, await rowOf(store, member, id))) throw new Refusal(403, 'Permission denied.');
  // No points move here, so a stake still on the post is lost with it.
  await store.run(sql`DELETE FROM loungePost WHERE id = ${id}`);
}

export async function postCount(store: Store, member: Member): Promise<number> {
  const own = await store.get<{ count: number }>(sql`SELECT count(*) AS count FROM loungePost
    WHERE authorId = ${member.id} AND parentId IS NULL AND NOT ${vanished()}`);
  return own?.count ?? 0;
}
