/*
 * Checks how the board orders a hand and shows calls, by laying a few changed fields over one view
 * dealt from a fixed seed.
 */
import { expect, test } from 'vitest';
import { seeded } from '@/core/random';
import { buildBalootDeck } from '../cards';
import { createInitialBalootState } from '../deal';
import type { BalootBid } from '../state';
import { type BalootView, redactBalootStateForViewer } from '../view';
import { orderedHand, shownCall } from './reading';

const dealt = redactBalootStateForViewer(createInitialBalootState([0, 1, 2, 3], 0, { rng: seeded(1) }), 0);
const view = (fields: Partial<BalootView>) => ({ ...dealt, ...fields });

test('trumps lead the hand in their own order, and only in Hokum', () => {
  const myHand = buildBalootDeck().filter(({ rank }) => ['9', '10', 'J'].includes(rank));
  const order = (fields: Partial<BalootView>) =>
    orderedHand(view({ myHand, ...fields }))
      .map(({ id }) => id)
      .join(' ');
  // As trumps the hearts move ahead of the spades and rank J, 9, 10; the plain suits keep 10, J,
  // 9.
  expect(order({ mode: 'hokum', trumpSuit: 'H' })).toBe('JH 9H 10H 10S JS 9S 10C JC 9C 10D JD 9D');
  expect(order({ mode: 'sun' })).toBe('10S JS 9S 10H JH 9H 10C JC 9C 10D JD 9D');
});

test('a pass shows for its round only; a Hokum that Sun overtook stays', () => {
  const bids = (['pass', 'hokum', 'sun'] as const).map(
    (action, seat): BalootBid => ({ seat, round: 1, action, suit: null }),
  );
  const calls = (fields: Partial<BalootView>) => [0, 1, 2, 3].map((seat) => shownCall(view(fields), seat));
  expect(calls({ bids: bids.slice(0, 2) })).toEqual(['pass', 'hokum', null, null]);
  // In round two the pass from round one is filtered out, so seat 0 is blank until it bids again.
  expect(calls({ bids: bids.slice(0, 1), phase: 'bid_r2' })).toEqual([null, null, null, null]);
  // With a mode set the round no longer filters, so seat 1 keeps its hokum while the pass of seat
  // 0 is dropped.
  expect(calls({ bids, phase: 'play', mode: 'sun' })).toEqual([null, 'hokum', 'sun', null]);
});
