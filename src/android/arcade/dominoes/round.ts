// Both ends of a round: the deal and the count.

import { type Random, shuffled } from '@/core/random';
import { liveSeats, numberedSeat, type Seat } from '../seats';
import type { DominoTile } from './chain';
import {
  DOMINOES_ROUND_END_MS,
  DOMINOES_TIMEOUT_MS,
  type DominoesState,
  type DominoRoundResult,
  finishIfTarget,
  isLive,
  unitOf,
  withEvent,
  withPoints,
} from './state';

const HAND_SIZE = 7;
/**
 * The set holds each pair once, with b never below a: 7 + 6 + … + 1 = 28 tiles. Ids therefore run
 * low to high, "2-5" and never "5-2".
 */
const DOMINO_SET: readonly DominoTile[] = [0, 1, 2, 3, 4, 5, 6].flatMap((a) =>
  [0, 1, 2, 3, 4, 5, 6].filter((b) => b >= a).map((b) => ({ id: `${a}-${b}`, a, b })),
);

/** The highest double opens, or without any the heaviest tile. */
function pickOpener(hands: Record<Seat, DominoTile[]>, seats: Seat[]): { seat: Seat; tile: DominoTile } {
  // Doubles start at 1000, so even 0-0 beats the heaviest other tile, 5-6, at 116. For equal sums
  // the higher b decides: 2-6 ranks 86 and 3-5 ranks 85.
  const rank = ({ a, b }: DominoTile) => (a === b ? 1000 + a : (a + b) * 10 + b);
  return seats
    .flatMap((seat) => hands[seat].map((tile) => ({ seat, tile })))
    .reduce((best, held) => (rank(held.tile) > rank(best.tile) ? held : best));
}

/** Deals a round. The winner of the last one opens a classic round, unless it has left the table. */
export function dealRound(
  state: DominoesState,
  previousWinner: Seat | null,
  now: number,
  random: Random,
): DominoesState {
  const tiles = shuffled(DOMINO_SET, random);
  const hands: DominoesState['hands'] = {};
  // The splice takes each hand off the front of tiles, so what is left afterwards becomes the
  // pool: 14 tiles for two live seats, none for four. A seat that has left still gets an empty
  // hand, so that lookups by active seat keep working.
  for (const seat of state.activeSeats) hands[seat] = isLive(state, seat) ? tiles.splice(0, HAND_SIZE) : [];

  let opener = previousWinner;
  let openingTileId: string | null = null;
  // A winner is null in the first round and after a tied block. In all_fives the opener is picked
  // by tile even when there is a winner.
  if (opener === null || !isLive(state, opener) || state.mode === 'all_fives') {
    const { seat, tile } = pickOpener(hands, liveSeats(state));
    // All fives must open with a double. If the best tile is not one, nobody holds any, and the
    // whole deal is repeated.
    if (state.mode === 'all_fives' && tile.a !== tile.b) return dealRound(state, null, now, random);
    opener = seat;
    openingTileId = tile.id;
  }
  // Scores, turn count and events carry over from the state; only what belongs to a single round
  // is reset.
  return {
    ...state,
    hands,
    pool: tiles,
    turnSeat: opener,
    openerSeat: opener,
    openingTileId,
    spinner: null,
    arms: { left: [], right: [], top: [], bottom: [] },
    phase: 'play',
    roundResult: null,
    consecutivePasses: 0,
    lastPlay: null,
    turnDeadlineAt: now + DOMINOES_TIMEOUT_MS,
  };
}

const pipsOf = (hand: DominoTile[]): number => hand.reduce((sum, { a, b }) => sum + a + b, 0);

/**
 * Seats that have left are not counted, and in team mode the hands of both partners add up under
 * one key.
 */
function pipsPerUnit(state: DominoesState): Record<number, number> {
  const pips: Record<number, number> = {};
  for (const seat of liveSeats(state)) {
    const unit = unitOf(state, seat);
    pips[unit] = (pips[unit] ?? 0) + pipsOf(state.hands[seat]);
  }
  return pips;
}

/**
 * All fives rounds to the nearest five: 12 pips give 10 and 13 give 15.
 */
const roundPoints = (state: DominoesState, pips: number): number =>
  state.mode === 'all_fives' ? Math.round(pips / 5) * 5 : pips;

const withRoundEnded = (
  state: DominoesState,
  roundResult: DominoRoundResult,
  now: number,
): DominoesState => ({
  ...state,
  phase: 'round_end',
  roundResult,
  turnDeadlineAt: now + DOMINOES_ROUND_END_MS,
});

function withRoundWon(
  state: DominoesState,
  result: { kind: 'domino' | 'block'; winnerSeat: Seat; points: number; pips: Record<number, number> },
  text: string,
  now: number,
): DominoesState {
  // The order matters: the round is closed first and the target checked last, since reaching it
  // must replace 'round_end' with 'finished' and clear the deadline.
  const winnerUnit = unitOf(state, result.winnerSeat);
  const ended = withRoundEnded(state, { ...result, winnerUnit }, now);
  const scored = withPoints(ended, winnerUnit, result.points);
  return finishIfTarget(withEvent(scored, text, result.winnerSeat, now), result.winnerSeat);
}

/** The seat has laid its last tile and takes the pips of everybody against it. */
export function endByGoingOut(state: DominoesState, seat: Seat, now: number): DominoesState {
  const pips = pipsPerUnit(state);
  // The winner's own unit is taken out, so a partner's leftover tiles earn nothing. With pips of 6
  // for the winning team and 17 for the other, 23 - 6 leaves 17.
  const against = Object.values(pips).reduce((sum, count) => sum + count, 0) - pips[unitOf(state, seat)];
  const points = roundPoints(state, against);
  const text = `${numberedSeat(seat)} went out for ${points}.`;
  return withRoundWon(state, { kind: 'domino', winnerSeat: seat, points, pips }, text, now);
}

/** Nobody can play: the lowest hand takes the difference. */
export function endByBlock(state: DominoesState, lastPasser: Seat, now: number): DominoesState {
  const pips = pipsPerUnit(state);
  const totals = Object.values(pips);
  const lowest = Math.min(...totals);
  // Units are compared, not seats, so two partners with equal hands are no tie. A tie leaves the
  // scores alone and names no winner, so the next opener is picked by tile.
  if (totals.filter((total) => total === lowest).length > 1) {
    const tie = { kind: 'block_tie', winnerSeat: null, winnerUnit: null, points: 0, pips } as const;
    return withEvent(withRoundEnded(state, tie, now), 'Blocked — tied, no points.', lastPasser, now);
  }
  // In a team the partner with the lighter hand is named, and opens the next classic round. If
  // both are equal, the earlier one stays.
  const winnerSeat = liveSeats(state)
    .filter((seat) => pips[unitOf(state, seat)] === lowest)
    .reduce((best, seat) => (pipsOf(state.hands[seat]) < pipsOf(state.hands[best]) ? seat : best));
  // Totals of 5, 9 and 12 give others = 21 and a difference of 16, which all fives rounds to 15.
  const others = totals.reduce((sum, total) => sum + total, 0) - lowest;
  const points = roundPoints(state, Math.max(0, others - lowest));
  const text = `Blocked — lowest hand scores ${points}.`;
  return withRoundWon(state, { kind: 'block', winnerSeat, points, pips }, text, now);
}
