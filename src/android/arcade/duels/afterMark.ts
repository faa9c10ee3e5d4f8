import type { Seat } from '../seats';
import type { DuelResult, DuelState } from './duelState';

/** The duel after a seat has put its mark: won with a line, drawn on a full board, else the other seat's turn. */
export function afterMark(
  state: DuelState,
  seat: Seat,
  board: number[],
  winningLine: number[],
  win: DuelResult,
): DuelState {
  const won = winningLine.length > 0;
  // The endless game takes marks off the board, so that it never counts as full.
  const full = !state.queues && !board.includes(0);
  return {
    ...state,
    board,
    winningLine,
    phase: won || full ? 'finished' : 'playing',
    turnSeat: 1 - seat,
    turnCount: state.turnCount + 1,
    winnerSeat: won ? seat : null,
    result: won ? win : full ? 'draw' : null,
  };
}
