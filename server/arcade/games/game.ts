import type { Seat, StepResult } from '@/android/arcade/seats';
import type { Deal, Moment } from '@/android/arcade/table/game';
import type { ArcadeRoom, TableChatChannel, TableMove, TableState } from '@/android/arcade/table/room';

/** All that a game takes from the table that it is played at. */
export interface Sitting extends Moment {
  bots: Seat[];
  /** The turn time that the host chose. */
  turnMs: number;
}

/** The fields of a room that come from its match. */
export type MatchView = Pick<
  ArcadeRoom,
  'state' | 'turnSeat' | 'isMyTurn' | 'turnDeadlineAt' | 'autoPlaySeats' | 'legalTokens' | 'controllingSeat'
>;

export interface Outcome extends Pick<ArcadeRoom, 'winnerSeat' | 'winnerTeam'> {
  /** Nobody in a draw. */
  winners: Seat[];
}

/** Who will read a message: these seats, or everybody at the table. Or why it cannot be sent. */
export type Readers = Seat[] | 'everybody' | { refusal: string };

/** A game as the server runs it. Every step is pure: the table keeps the state, the clock and the coins. */
export interface OnlineGame<State extends TableState = TableState> {
  /** The places of a table for so many players. */
  places(players: number): Seat[];
  /** What boards are shown before the deal. */
  lobby(deal: Deal): TableState;
  deal(deal: Deal, at: Sitting): State;
  act(state: State, seat: Seat, move: TableMove, at: Sitting): StepResult<State>;
  forfeit(state: State, seat: Seat, at: Sitting): StepResult<State>;
  /** The step of the bot that is to move, if one is, and how long it waits before it. */
  bot(state: State, at: Sitting): { pause: number; step(): State } | null;
  deadline(state: State): number | null;
  /** The same state with a whole turn ahead, or a whole phase. */
  anew(state: State, at: Sitting): State;
  /** What happens when the deadline has passed. */
  timeUp(state: State, at: Sitting): State;
  /** Whether this seat could make a move now. Who never could has not sat idle. */
  mayMove(state: State, seat: Seat): boolean;
  view(state: State, viewer: Seat | null, now: number): MatchView;
  /** Nothing while the match goes on. */
  outcome(state: State): Outcome | null;
  /** For games with secrets; elsewhere there is one channel, and everybody reads it. */
  readers?(state: State, sender: Seat | null, channel: TableChatChannel): Readers;
  /** The seat that the Storyteller speaks to alone, if one is. */
  booth?(state: State): Seat | null;
  /** Out before the match has ended: they look on, and know too much to be heard by those who are still in it. */
  isOut?(state: State, seat: Seat): boolean;
}
