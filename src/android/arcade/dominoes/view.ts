/*
 * Reduces the full match state to what one viewer may receive. Hands and pool are taken out and
 * replaced by counts, the viewer's own hand and the moves open to it, which come from the same
 * legal plays that the rules enforce. A viewer of null is a watcher, with an empty hand and no
 * moves.
 */
import type { Seat } from '../seats';
import {
  computeDominoOpenEndsSum,
  type DominoArm,
  type DominoPlay,
  type DominoTile,
  dominoEndValue,
  isDominoTopBottomUnlocked,
} from './chain';
import { getLegalDominoPlays } from './rules';
import type { DominoesState } from './state';

/** What one seat may see of a match. */
export interface DominoesView extends Omit<DominoesState, 'hands' | 'pool'> {
  spinnerId: string | null;
  endValues: Record<DominoArm, number | null>;
  topBottomUnlocked: boolean;
  openEndsSum: number;
  handCounts: Record<Seat, number>;
  myHand: DominoTile[];
  poolCount: number;
  myLegalPlays: DominoPlay[];
  canDraw: boolean;
  canPass: boolean;
  /** All hands once a round is over. */
  revealedHands: Record<Seat, DominoTile[]> | null;
}

export function redactDominoesStateForViewer(state: DominoesState, viewerSeat: Seat | null): DominoesView {
  // Everything left in open is sent to every viewer, so a new secret field of the state has to be
  // taken out here too.
  const { hands, pool, ...open } = state;
  const myLegalPlays = viewerSeat === null ? [] : getLegalDominoPlays(state, viewerSeat);
  // The size of the pool then decides between drawing and passing, so the two are never offered
  // together.
  const stuck = state.phase === 'play' && viewerSeat === state.turnSeat && myLegalPlays.length === 0;
  return {
    ...open,
    spinnerId: state.spinner?.id ?? null,
    endValues: {
      left: dominoEndValue(state, 'left'),
      right: dominoEndValue(state, 'right'),
      top: dominoEndValue(state, 'top'),
      bottom: dominoEndValue(state, 'bottom'),
    },
    topBottomUnlocked: isDominoTopBottomUnlocked(state),
    openEndsSum: computeDominoOpenEndsSum(state),
    handCounts: Object.fromEntries(state.activeSeats.map((seat) => [seat, hands[seat].length])),
    myHand: (viewerSeat !== null && hands[viewerSeat]) || [],
    poolCount: pool.length,
    myLegalPlays,
    canDraw: stuck && pool.length > 0,
    canPass: stuck && pool.length === 0,
    revealedHands: state.phase === 'play' ? null : hands,
  };
}
