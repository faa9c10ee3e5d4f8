// The one shape behind which every game that is played in turns stands. Phone and server play it through this alone.

import type { Random } from '@/core/random';
import type { Difficulty } from '../difficulty';
import { type NameOf, type Seat, type StepResult, type Team, withoutSeat } from '../seats';
import type { ArcadeRoom, TableMove, TableState } from './room';

/** What a table reads of any game that is played in turns. */
export interface TurnState extends TableState {
  activeSeats: Seat[];
  turnSeat: Seat;
  turnCount: number;
  winnerSeat: Seat | null;
  winnerTeam?: Team | null;
  turnDeadlineAt?: number | null;
  forfeitedSeats: Seat[];
}

/** All that a step takes from outside the match. */
export interface Moment {
  now: number;
  random: Random;
  nameOf: NameOf;
}

export interface Deal {
  seats: Seat[];
  teams: boolean;
  /** A variant of the game, or "" for its usual rules. */
  rules: string;
}

/** What a match on this phone needs of a game. */
export interface OfflineGameAdapter<State extends TurnState = TurnState> {
  /** Where so many players sit. */
  places(players: number): Seat[];
  create(deal: Deal, at: Moment): State;
  act(state: State, seat: Seat, move: TableMove, at: Moment): StepResult<State>;
  /** One step of the seat on turn; the same state when it finds nothing to do. */
  bot(state: State, seat: Seat, difficulty: Difficulty, at: Moment): State;
  /** The move of a bot that thinks for long, found while the screen goes on drawing. */
  search?(state: State, difficulty: Difficulty, random: Random): Promise<TableMove | null>;
  /** What a seat, or a spectator, may see. */
  project(state: State, viewer: Seat | null, now: number): TableState;
  /** Milliseconds that a bot waits before its step. */
  pause(state: State): number;
  /** Fields of the room that the game's board reads beside its state. */
  extras?(
    state: State,
    viewer: Seat | null,
  ): Pick<ArcadeRoom, 'legalTokens' | 'controllingSeat' | 'turnDeadlineAt' | 'autoPlaySeats'>;
}

/** The whole game: online, people also stay away and leave. */
export interface TableGame<State extends TurnState = TurnState> extends OfflineGameAdapter<State> {
  /** Plays for the person on turn, whose time is up, and leaves the seat on auto-play. */
  away(state: State, at: Moment): State;
  forfeit(state: State, seat: Seat, at: Moment): StepResult<State>;
  /** The turn time of a seat on auto-play, where it is not the usual one. */
  awayMs?: number;
  setAutoPlay?(state: State, seat: Seat, on: boolean, now: number): State;
}

/** Told of bots, the engines would play all that follow at once. Here each takes its own step, after its pause. */
export const NO_BOTS: ReadonlySet<Seat> = new Set();

export function withAutoPlay<State extends TurnState>(state: State, seat: Seat, on: boolean): State {
  const others = withoutSeat(state.autoPlaySeats ?? [], seat);
  return { ...state, autoPlaySeats: on ? [...others, seat] : others };
}

// A field of the wrong kind becomes a value that no rule accepts, so the refusal is in the rules' own words.
export const textOf = (field: unknown): string => (typeof field === 'string' ? field : '');
export const indexOf = (field: unknown): number => (Number.isInteger(field) ? (field as number) : -1);
