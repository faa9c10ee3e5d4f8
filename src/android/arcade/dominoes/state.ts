import { eventLog, type GameStateCommon, type Seat, type StepResult, type Team, teamIndexOf } from '../seats';
import type { DominoChain, DominoEnd, DominoTile } from './chain';

export const DOMINOES_TIMEOUT_MS = 35_000;
export const DOMINOES_ROUND_END_MS = 15_000;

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

export const isLive = (state: DominoesState, seat: Seat): boolean =>
  state.activeSeats.includes(seat) && !state.forfeitedSeats.includes(seat);

export const unitOf = (state: DominoesState, seat: Seat): number =>
  state.teamMode ? teamIndexOf(seat) : seat;

export const withEvent = eventLog<DominoesState>(EVENTS_KEPT);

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
