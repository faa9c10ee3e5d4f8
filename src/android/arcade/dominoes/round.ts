// The state of a match, and what happens around its rounds: the deal, the count and the end.
import {
  type GameStateCommon,
  type Random,
  type Seat,
  type StepResult,
  shuffled,
  type Team,
  teamIndexOf,
} from '../seats';
import type { DominoChain, DominoEnd, DominoTile } from './chain';

export const DOMINOES_TIMEOUT_MS = 35_000;
export const DOMINOES_ROUND_END_MS = 15_000;

const HAND_SIZE = 7;
const EVENTS_KEPT = 14;

export interface DominoRoundResult {
  kind: 'domino' | 'block' | 'block_tie';
  winnerSeat: Seat | null;
  winnerUnit: number | null;
  points: number;
  /** Pips left in hand, per unit. */
  pips: Record<number, number>;
}

/** Scores and pips count per unit: a seat, or in team mode a team. */
export interface DominoesState extends GameStateCommon, DominoChain {
  phase: 'play' | 'round_end' | 'finished';
  targetScore: number;
  round: number;
  hands: Record<Seat, DominoTile[]>;
  /** The boneyard, drawn from its front. */
  pool: DominoTile[];
  scores: Record<number, number>;
  openerSeat: Seat;
  /** The tile that must open the round; none when any may. */
  openingTileId: string | null;
  roundResult: DominoRoundResult | null;
  consecutivePasses: number;
  lastPlay: { seat: Seat; tileId: string; end: DominoEnd; points: number; at: number } | null;
}

export type DominoResult = StepResult<DominoesState>;

const DOMINO_SET: readonly DominoTile[] = [0, 1, 2, 3, 4, 5, 6].flatMap((a) =>
  [0, 1, 2, 3, 4, 5, 6].filter((b) => b >= a).map((b) => ({ id: `${a}-${b}`, a, b })),
);

export const isLive = (state: DominoesState, seat: Seat): boolean =>
  state.activeSeats.includes(seat) && !state.forfeitedSeats.includes(seat);

export const liveSeats = (state: DominoesState): Seat[] =>
  state.activeSeats.filter((seat) => !state.forfeitedSeats.includes(seat));

export const unitOf = (state: DominoesState, seat: Seat): number =>
  state.teamMode ? teamIndexOf(seat) : seat;

export const withEvent = (state: DominoesState, text: string, seat: Seat, now: number): DominoesState => ({
  ...state,
  events: [...state.events, { text, seat, at: now }].slice(-EVENTS_KEPT),
});

/** Gives the turn to the next seat still at the table. */
export function withTurnPassed(state: DominoesState, now: number): DominoesState {
  const { activeSeats, turnSeat } = state;
  const position = activeSeats.indexOf(turnSeat);
  const following = [...activeSeats.slice(position + 1), ...activeSeats.slice(0, position)];
  return {
    ...state,
    turnSeat: following.find((seat) => isLive(state, seat)) ?? turnSeat,
    turnCount: state.turnCount + 1,
    turnDeadlineAt: now + DOMINOES_TIMEOUT_MS,
  };
}

/** The highest double opens, or without any the heaviest tile. */
function pickOpener(hands: Record<Seat, DominoTile[]>, seats: Seat[]): { seat: Seat; tile: DominoTile } {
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
  for (const seat of state.activeSeats) hands[seat] = isLive(state, seat) ? tiles.splice(0, HAND_SIZE) : [];

  let opener = previousWinner;
  let openingTileId: string | null = null;
  if (opener === null || !isLive(state, opener) || state.mode === 'all_fives') {
    const { seat, tile } = pickOpener(hands, liveSeats(state));
    if (state.mode === 'all_fives' && tile.a !== tile.b) return dealRound(state, null, now, random);
    opener = seat;
    openingTileId = tile.id;
  }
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

function pipsPerUnit(state: DominoesState): Record<number, number> {
  const pips: Record<number, number> = {};
  for (const seat of liveSeats(state)) {
    const unit = unitOf(state, seat);
    pips[unit] = (pips[unit] ?? 0) + pipsOf(state.hands[seat]);
  }
  return pips;
}

const roundPoints = (state: DominoesState, pips: number): number =>
  state.mode === 'all_fives' ? Math.round(pips / 5) * 5 : pips;

export const withPoints = (state: DominoesState, unit: number, points: number): DominoesState => ({
  ...state,
  scores: { ...state.scores, [unit]: state.scores[unit] + points },
});

export const withWinner = (state: DominoesState, winnerSeat: Seat): DominoesState => ({
  ...state,
  phase: 'finished',
  winnerSeat,
  winnerTeam: state.teamMode ? (unitOf(state, winnerSeat) as Team) : null,
  turnDeadlineAt: null,
});

/** Ends the match once the unit that just scored has reached the target: no other score has moved. */
export const finishIfTarget = (state: DominoesState, seat: Seat): DominoesState =>
  state.scores[unitOf(state, seat)] >= state.targetScore ? withWinner(state, seat) : state;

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
  const winnerUnit = unitOf(state, result.winnerSeat);
  const ended = withRoundEnded(state, { ...result, winnerUnit }, now);
  const scored = withPoints(ended, winnerUnit, result.points);
  return finishIfTarget(withEvent(scored, text, result.winnerSeat, now), result.winnerSeat);
}

/** The seat has laid its last tile and takes the pips of everybody against it. */
export function endByGoingOut(state: DominoesState, seat: Seat, now: number): DominoesState {
  const pips = pipsPerUnit(state);
  const against = Object.values(pips).reduce((sum, count) => sum + count, 0) - pips[unitOf(state, seat)];
  const points = roundPoints(state, against);
  const text = `Seat ${seat + 1} went out for ${points}.`;
  return withRoundWon(state, { kind: 'domino', winnerSeat: seat, points, pips }, text, now);
}

/** Nobody can play: the lowest hand takes the difference. */
export function endByBlock(state: DominoesState, lastPasser: Seat, now: number): DominoesState {
  const pips = pipsPerUnit(state);
  const totals = Object.values(pips);
  const lowest = Math.min(...totals);
  if (totals.filter((total) => total === lowest).length > 1) {
    const tie = { kind: 'block_tie', winnerSeat: null, winnerUnit: null, points: 0, pips } as const;
    return withEvent(withRoundEnded(state, tie, now), 'Blocked — tied, no points.', lastPasser, now);
  }
  const winnerSeat = liveSeats(state)
    .filter((seat) => pips[unitOf(state, seat)] === lowest)
    .reduce((best, seat) => (pipsOf(state.hands[seat]) < pipsOf(state.hands[best]) ? seat : best));
  const others = totals.reduce((sum, total) => sum + total, 0) - lowest;
  const points = roundPoints(state, Math.max(0, others - lowest));
  const text = `Blocked — lowest hand scores ${points}.`;
  return withRoundWon(state, { kind: 'block', winnerSeat, points, pips }, text, now);
}
