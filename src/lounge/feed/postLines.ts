/*
 * Builds the short texts around a post and cuts its body into prose and code. The functions are
 * pure: the caller passes the time in, so equal input gives equal text.
 */
import { HOUR } from '@/core/time/dates';
import { setApart } from '@/design/sentence';
import { type LoungePost, PROOF } from '../loungeTypes';
import { promptFor } from '../shell/texts';

export const nameLine = ({ username, name, rank }: LoungePost) =>
  promptFor(setApart(username || name, false), rank);

export function metaLine(
  { expiresAt, vote, stake = 0 }: Pick<LoungePost, 'expiresAt' | 'vote' | 'stake'>,
  now: number,
) {
  const parts: string[] = [];
  if (expiresAt) {
    // Rounds up, so 4.2 hours read as 5h; an hour or less, even a time already past, reads as <1h.
    const hours = Math.ceil((Date.parse(expiresAt) - now) / HOUR);
    // A missing vote counts as 0. A score of 7 gives 5 - 7 = -2, raised to 1.
    const need = Math.max(1, PROOF - (vote?.score ?? 0));
    parts.push(hours <= 1 ? `vanishes in <1h · needs +${need}` : `vanishes in ${hours}h · needs +${need}`);
  }
  if (stake > 0) parts.push(`staked ${stake} pts`);
  return parts.join(' · ');
}

export const threadLabel = (replyCount?: number) =>
  replyCount === undefined ? 'Thread' : replyCount === 1 ? '1 reply' : `${replyCount} replies`;

/** A body cut at its fences. A fence without a partner makes the rest code. */
export const blocksOf = (body: string): { text: string; isCode: boolean }[] =>
  body
    .split('```')
    .map((piece, place) => ({ text: piece.replace(/^\n+|\n+$/g, ''), isCode: place % 2 === 1 }))
    .filter(({ text, isCode }) => isCode || text !== '');
