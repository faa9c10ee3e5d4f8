import { MINUTE } from '@/core/time/dates';
import { serverNow } from '@/core/time/serverNow';
import { ageOf, buildRow, commentMeta } from '../buildRow';
import type { FeedRow, RowComment } from '../feedRow';
import { removedPosts } from '../marks/marks';
import type { Post } from '../post';
import { unchangedKept, unlessAlike } from './feedMerge';

/** "In 30 minutes" is wrong once the prayer has come. */
const isOver = ({ kind, createdAt }: FeedRow, now: number) =>
  kind.startsWith('ramadan_') && now - (createdAt ?? now) >= 30 * MINUTE;

/** The posts as rows. A held row in which nothing changed stays the very same. */
export function rowsOf(posts: readonly Post[], held: readonly FeedRow[]): FeedRow[] {
  const now = serverNow();
  const rows = posts
    .filter(({ id, kind }) => kind !== 'premium_activated' && !removedPosts().has(id))
    .map((post) => buildRow(post, now))
    .filter((row) => !isOver(row, now));
  return unchangedKept(held, rows);
}

/** The rows as they read now; the very same ones where no age has changed. */
export function aged(rows: readonly FeedRow[]): readonly FeedRow[] {
  const now = serverNow();
  const agedComment = (comment: RowComment) => ({ ...comment, meta: commentMeta(comment, now) });
  const next = rows
    .filter((row) => !isOver(row, now))
    .map((row) => ({
      ...row,
      age: ageOf(row.createdAt, now),
      comments: row.comments.map(agedComment),
      latestComment: row.latestComment && agedComment(row.latestComment),
    }));
  return unlessAlike(rows, unchangedKept(rows, next));
}
