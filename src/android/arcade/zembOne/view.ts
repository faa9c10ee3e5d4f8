/*
 * Reduces the full table state to what one viewer may know: the own hand stays open, other hands
 * and the draw pile become counts, and the discards shrink to the top card. Spectators, with a
 * null seat, get no hand and no playable cards.
 */
import type { Seat } from '@/android/arcade/seats';
import type { ZembOneCard } from '@/android/arcade/zembOne/cards';
import { getPlayableCardIds } from '@/android/arcade/zembOne/rules';
import type { ZembOneState } from '@/android/arcade/zembOne/state';

/** What one seat, or a spectator, may see of a table. */
export interface ZembOneView extends Omit<ZembOneState, 'hands' | 'drawPile' | 'discardPile'> {
  handCounts: Record<Seat, number>;
  myHand: ZembOneCard[];
  playableCardIds: string[];
  topCard: ZembOneCard | null;
  drawPileCount: number;
}

export function redactZembOneStateForViewer(state: ZembOneState, viewerSeat: Seat | null): ZembOneView {
  // Fields not taken out here or replaced below reach every viewer, so a new secret field in the
  // state must be removed at this point.
  const { hands, drawPile, discardPile, ...open } = state;
  return {
    ...open,
    handCounts: Object.fromEntries(state.activeSeats.map((seat) => [seat, hands[seat].length])),
    myHand: viewerSeat === null ? [] : [...(hands[viewerSeat] ?? [])],
    playableCardIds: viewerSeat === null ? [] : getPlayableCardIds(state, viewerSeat),
    topCard: discardPile.at(-1) ?? null,
    drawPileCount: drawPile.length,
    drawnCardId: viewerSeat === state.turnSeat ? state.drawnCardId : null,
    pendingDrawCount: state.pendingDrawCount ?? 0,
    pendingDrawKind: state.pendingDrawKind ?? null,
    calledOneSeats: state.calledOneSeats ?? [],
    autoPlaySeats: state.autoPlaySeats ?? [],
    forfeitedSeats: state.forfeitedSeats ?? [],
  };
}
