import {
  eventLog,
  type GameStateCommon,
  liveSeats,
  type Seat,
  TURN_TIMEOUT_MS,
} from '@/android/arcade/seats';
import type { ZembOneCard, ZembOneColor, ZembOneDrawKind } from '@/android/arcade/zembOne/cards';

const EVENTS_KEPT = 8;

export interface ZembOneState extends GameStateCommon {
  phase: 'play' | 'finished';
  turnDeadlineAt: number | null;
  /** Each seat's cards in the order received. */
  hands: Record<Seat, ZembOneCard[]>;
  /** Drawn from its end. */
  drawPile: ZembOneCard[];
  /** The top card last. */
  discardPile: ZembOneCard[];
  activeColor: ZembOneColor;
  direction: 1 | -1;
  /** The playable card that the seat on turn has just drawn. */
  drawnCardId: string | null;
  /** What the seat on turn owes from a stack of draw cards. */
  pendingDrawCount: number;
  pendingDrawKind: ZembOneDrawKind | null;
  /** Seats that have called ONE and not drawn since. */
  calledOneSeats: Seat[];
}

export const logged = eventLog<ZembOneState>(EVENTS_KEPT);

/** The seat so many steps on, in the direction of play. */
export function seatAfter(state: ZembOneState, seat: Seat, steps: number): Seat {
  const live = liveSeats(state);
  if (live.length === 0) return seat;
  const place = Math.max(0, live.indexOf(seat)) + state.direction * steps;
  return live[((place % live.length) + live.length) % live.length];
}

export const turnTo = (state: ZembOneState, turnSeat: Seat, now: number): ZembOneState => ({
  ...state,
  turnSeat,
  turnDeadlineAt: now + TURN_TIMEOUT_MS,
});
