import { createContext } from 'react';
import { distance, type Touch } from './touches';

/** Within this time nobody has read what came under the finger meanwhile. */
export const UNREAD_MS = 400;
const SAME_PLACE = 24;

/** True around the pieces of a game of quick fingers, where every tap counts. */
export const EveryTapCounts = createContext(false);

/** Whom or what the taps below concern: the same button of another row, or of the next episode, means another thing. */
export const TapSubject = createContext('');

let last: (Touch & { meaning: string }) | undefined;

/**
 * Whether a tap was meant for what stood there a moment ago: people tap twice, and the first tap may already have put
 * another button under their finger. Asked once for each tap, which it remembers. Taps on a button that does not answer
 * count too: on a slow line people go on tapping until something else stands there.
 */
export function isStray(tap: Touch, meaning: string): boolean {
  const again = last !== undefined && tap.time - last.time < UNREAD_MS && distance(tap, last) < SAME_PLACE;
  const stray = again && last?.meaning !== meaning;
  last = { ...tap, meaning: stray && last ? last.meaning : meaning };
  return stray;
}
