import { ageLabel } from '@/core/time/age';
import { MINUTE } from '@/core/time/dates';
import { serverNow } from '@/core/time/serverNow';
import { buildRow } from '../buildRow';
import type { FeedRow } from '../feedRow';
import { removedPosts } from '../marks/marks';
import type { Post } from '../post';
import { unchangedKept } from './feedMerge';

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
  const standing = rows.filter((row) => !isOver(row, now));
  const next = standing.map((row) => {
    const age = row.createdAt === null ? '' : ageLabel(row.createdAt, now);
    return age === row.age ? row : { ...row, age };
  });
  const isSame = next.length === rows.length && next.every((row, index) => row === rows[index]);
  return isSame ? rows : next;
}
