import { textHash } from '@/design/catalog/copyKey';
import type { FeedRow } from '../feedRow';
import type { Post } from '../post';

/**
 * The rows that a reader holds behind the newest page. The server is told their ids, their marks, how many reactions,
 * comments and further parts they show, and the mark of their comments; older apps do not say the last two.
 */
export interface HeldRows {
  rows: [id: string, mark: number, answers?: number, comments?: number][];
}

/** The held rows whose posts are gone, and the posts that have changed. */
export interface HeldChanges {
  gone: string[];
  changed: Post[];
  /** Which of the changed posts takes the place of one that is gone: a thread goes on without its first part. */
  heirs?: Record<string, string>;
}

export const MOST_HELD = 500;

const SIGNS = ['hidden', 'commentsDisabled', 'timelinePinned'] as const;
type Marked = Pick<Post, 'audience' | 'body'> & Partial<Record<(typeof SIGNS)[number], unknown>>;

/**
 * A post has another mark once its words, or those that it passes on, are corrected, others may read it, or one of the
 * signs comes or goes. Without any it has the mark that older apps know.
 */
export const markOf = (post: Marked, passedOn?: string | null) =>
  textHash([post.audience, post.body, passedOn, ...SIGNS.filter((sign) => post[sign])].join('\n'));

/** Comments have another mark once there are more or fewer, or the latest reads differently: it was corrected or replaced. */
export const commentsMarkOf = (count: number, latest?: string | null) => textHash(`${count} ${latest ?? ''}`);

const faceOf = ({ authorName, avatar }: FeedRow) => `${authorName} ${avatar}`;

/**
 * With `renews` each row has a mark that no post has, so that all come anew; else those do whose author has another name
 * or portrait on the `newest` page.
 */
export function heldRows(
  rows: readonly FeedRow[],
  newest: readonly FeedRow[] = [],
  renews = false,
): HeldRows {
  const faces = new Map(newest.map((row) => [row.authorId, faceOf(row)]));
  const isOld = (row: FeedRow) => renews || (faces.get(row.authorId) ?? faceOf(row)) !== faceOf(row);
  return {
    rows: rows.map((row) => [
      row.id,
      isOld(row) ? -1 : markOf(row, row.rezemb?.text),
      row.reactionCount + row.commentCount + row.chainCount,
      commentsMarkOf(row.commentCount, row.latestComment?.body),
    ]),
  };
}
