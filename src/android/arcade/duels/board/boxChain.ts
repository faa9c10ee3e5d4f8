// The boxes that one player has taken in a row.
import type { Pair } from '@/design/sentence';
import type { Seat } from '../../seats';
import type { DotsState } from '../dots';

type Standing = Pick<DotsState, 'activeSeats' | 'scores' | 'turnSeat'>;

export interface BoxChain {
  /** All boxes taken so far. */
  total: number;
  /**
   * Kept to find out whose score rose at the next state.
   */
  scores: DotsState['scores'];
  /** -1 while nobody is scoring. */
  seat: Seat;
  length: number;
}

export const noChain = ({ activeSeats, scores }: Standing): BoxChain => ({
  total: activeSeats.reduce((sum, seat) => sum + (scores[seat] ?? 0), 0),
  scores,
  seat: -1,
  length: 0,
});

/**
 * Needs the result for the previous state, since gains are differences: after a chain of 1, two
 * more boxes for the same seat give 3.
 */
export function chainAfter(chain: BoxChain, state: Standing): BoxChain {
  const broken = noChain(state);
  const gain = broken.total - chain.total;
  // A falling total means that a new game began, so counting restarts from its scores.
  if (gain < 0) return broken;
  // Without a gain the chain lives only while its seat keeps the turn.
  if (gain === 0) return state.turnSeat === chain.seat ? chain : broken;
  const seat = state.activeSeats.find((each) => (state.scores[each] ?? 0) > (chain.scores[each] ?? 0)) ?? -1;
  return { ...broken, seat, length: gain + (seat === chain.seat ? chain.length : 0) };
}

export function chainTitle(length: number): Pair {
  if (length === 2) return ['Double box!', 'مربعين!'];
  if (length === 3) return ['Triple chain!', 'ثلاثة ورا بعض!'];
  return ['Mega ×{count}!', 'ما شاء الله ×{count}!', { count: length }];
}
