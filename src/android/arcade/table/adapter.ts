// The one shape behind which every game's rules stand, for the tables on this phone and those on the server.

import type { Random } from '@/core/random';
import type { Difficulty } from '../difficulty';
import type { NameOf, Seat, StepResult, Team } from '../seats';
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

export interface OfflineGameAdapter<State extends TurnState = TurnState> {
  /** Where so many players sit. */
  places(players: number): Seat[];
  create(deal: Deal, at: Moment): State;
  act(state: State, seat: Seat, move: TableMove, at: Moment): StepResult<State>;
  /** One step of the seat on turn; the same state when it finds nothing to do. */
  bot(state: State, seat: Seat, difficulty: Difficulty, at: Moment): State;
  /** What a seat, or a spectator, may see. */
  project(state: State, viewer: Seat | null, now: number): TableState;
  /** Milliseconds that a bot waits before its step. */
  pause(state: State): number;
  extras?(state: State, viewer: Seat | null): Pick<ArcadeRoom, 'legalTokens' | 'controllingSeat'>;
}

export const firstSeats = (players: number): Seat[] => Array.from({ length: players }, (_, seat) => seat);

// A field of the wrong kind becomes a value that no rule accepts, so the refusal is in the rules' own words.
export const textOf = (field: unknown): string => (typeof field === 'string' ? field : '');
export const indexOf = (field: unknown): number => (Number.isInteger(field) ? (field as number) : -1);
