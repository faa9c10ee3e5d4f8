import { useDebounced } from '@/core/time/debounce';
import { UNREAD_MS } from '@/platform/touch/secondTap';
import { isOnlineOnly } from '../../catalogue';
import { type ArcadeRoom, betweenRounds } from '../room';

/** By night all players tap on and on, and at dawn their pages go back to the top. */
const TOWN_UNREAD_MS = 1000;

/**
 * Whether other buttons have only just come to stand on the table. Friends start, deal and nominate at any moment, and
 * clocks run out: a finger that is on its way then would vote, bid or play a card that nobody meant.
 */
export function useUnread({ game, status, state }: ArcadeRoom): boolean {
  const stage = status === 'playing' ? state.phase : status;
  const inTown = isOnlineOnly(game);
  const read = useDebounced(stage, inTown ? TOWN_UNREAD_MS : UNREAD_MS);
  // Within a round of turns nothing can be tapped before one's own, and that goes on without a pause.
  return read !== stage && (inTown || read === 'lobby' || stage === 'finished' || betweenRounds(read));
}
