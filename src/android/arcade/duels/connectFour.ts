/*
 * Applies one Connect Four move to a duel state and finds the discs that won. The board is a flat
 * list read row by row from the top, with 0 for an empty cell and the seat plus one for a disc. A
 * payload is first reduced to a column, the disc falls to the lowest empty row there, and the
 * winning cells go to `afterMark` with the copied board. A refused move returns the state it was
 * given, with an error.
 */
import type { Seat, StepResult } from '../seats';
import { afterMark } from './afterMark';
import type { DuelPayload, DuelState } from './duelState';

export const COLUMNS = 7;
export const ROWS = 6;
export const CONNECT_FOUR_CELLS = ROWS * COLUMNS;

const DIRECTIONS = [
  [0, 1],
  [1, 0],
  [1, 1],
  [1, -1],
];

/** Every cell of every run of four or more through the disc, in cell order. */
export function connectFourLine(board: readonly number[], row: number, column: number): number[] {
  const mark = board[row * COLUMNS + column];
  const won = new Set<number>();
  for (const [down, right] of DIRECTIONS) {
    const run = [row * COLUMNS + column];
    for (const sense of [1, -1]) {
      let r = row + sense * down;
      let c = column + sense * right;
      // Row and column are checked apart, since column 7 of one row has the same index as column 0
      // of the next and a run would wrap around.
      while (r >= 0 && r < ROWS && c >= 0 && c < COLUMNS && board[r * COLUMNS + c] === mark) {
        run.push(r * COLUMNS + c);
        r += sense * down;
        c += sense * right;
      }
    }
    // Runs in two directions share the disc itself, so the set keeps it from being listed twice.
    if (run.length >= 4) for (const cell of run) won.add(cell);
  }
  return [...won].sort((a, b) => a - b);
}

/** A tapped cell stands for its column. */
function chosenColumn({ column, index }: DuelPayload): number | null {
  // A given column wins over a cell index. Index 38 lies in row 5 and gives 38 % 7 = column 3.
  const [value, limit] =
    column === undefined || column === null ? [index, CONNECT_FOUR_CELLS] : [column, COLUMNS];
  const valid = typeof value === 'number' && Number.isInteger(value) && value >= 0 && value < limit;
  return valid ? value % COLUMNS : null;
}

export function applyConnectFourMove(
  state: DuelState,
  seat: Seat,
  payload: DuelPayload,
): StepResult<DuelState> {
  const column = chosenColumn(payload);
  if (column === null) return { state, error: 'Choose a column.' };
  let row = ROWS - 1;
  while (row >= 0 && state.board[row * COLUMNS + column]) row -= 1;
  if (row < 0) return { state, error: 'That column is full.' };

  const cell = row * COLUMNS + column;
  const board = [...state.board];
  board[cell] = seat + 1;
  const next = afterMark(state, seat, board, connectFourLine(board, row, column), 'four_in_a_row');
  return { state: { ...next, moves: [...state.moves, String(cell)] } };
}
