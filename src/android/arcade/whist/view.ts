import type { Seat } from '@/android/arcade/seats';
import type { WhistCard, WhistSuit } from '@/android/arcade/whist/cards';
import { getLegalWhistCardIds } from '@/android/arcade/whist/play';
import { openTrick, type WhistState } from '@/android/arcade/whist/state';

/** What one seat, or a watcher, may see of a table. */
export interface WhistView extends Omit<WhistState, 'hands' | 'dealtLastCard' | 'handHonors' | 'voice'> {
  handCounts: Record<Seat, number>;
  myHand: WhistCard[];
  legalCardIds: string[];
  /** The suit to follow. */
  ledSuit: WhistSuit | null;
}

export function redactWhistStateForViewer(state: WhistState, viewerSeat: Seat | null): WhistView {
  const { hands, dealtLastCard, handHonors, voice, ...open } = state;
  const viewer = viewerSeat !== null && state.activeSeats.includes(viewerSeat) ? viewerSeat : null;
  return {
    ...open,
    handCounts: Object.fromEntries(state.activeSeats.map((seat) => [seat, hands[seat].length])),
    myHand: viewer === null ? [] : [...hands[viewer]],
    legalCardIds: viewer === null ? [] : getLegalWhistCardIds(state, viewer),
    // Taken back into the dealer's hand once the first trick is complete.
    turnedTrumpCard: state.phase === 'play' && state.tricksPlayed === 0 ? state.turnedTrumpCard : null,
    trumpSuit: state.phase === 'bid' ? null : state.trumpSuit,
    ledSuit: openTrick(state)[0]?.card.suit ?? null,
    autoPlaySeats: state.autoPlaySeats ?? [],
    forfeitedSeats: state.forfeitedSeats ?? [],
  };
}
