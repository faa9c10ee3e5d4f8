// How the bots of Connect Four and classic tic-tac-toe look ahead. Only wins and losses count, sooner ones
// more; among equals the first in the order of the lists below is played.
import { COLUMNS, ROWS } from './connectFour';
import type { DuelState } from './duelState';
import { LINES } from './ticTacToe';

const WIN = 1000;

const COLUMN_ORDER = [3, 2, 4, 1, 5, 0, 6];
const CELL_ORDER = [4, 0, 2, 6, 8, 1, 3, 5, 7];

/** The board with an empty border, so that no run can leave it. */
const WIDTH = COLUMNS + 2;
const RUN_STEPS = [1, WIDTH, WIDTH + 1, WIDTH - 1];

export function* searchConnectFour(state: DuelState, depth: number): Generator<void, number | null> {
  const cells = new Uint8Array(WIDTH * (ROWS + 2));
  /** The next free cell of each column. */
  const next = new Array<number>(COLUMNS).fill(0);
  let free = 0;
  for (let column = 0; column < COLUMNS; column += 1) {
    for (let row = 0; row < ROWS; row += 1) {
      const at = (row + 1) * WIDTH + column + 1;
      cells[at] = state.board[row * COLUMNS + column];
      if (cells[at]) continue;
      next[column] = at;
      free += 1;
    }
  }

  const wins = (at: number, mark: number): boolean => {
    for (let i = 0; i < 4; i += 1) {
      const step = RUN_STEPS[i];
      let run = 1;
      for (let cell = at + step; cells[cell] === mark; cell += step) run += 1;
      for (let cell = at - step; cells[cell] === mark; cell -= step) run += 1;
      if (run >= 4) return true;
    }
    return false;
  };

  /** What dropping a disc is worth to its player, with `ahead` more moves to look at. */
  const worth = (column: number, mark: number, ahead: number, alpha: number, beta: number): number => {
    const at = next[column];
    if (wins(at, mark)) return WIN + ahead;
    if (!ahead || free === 1) return 0;
    cells[at] = mark;
    next[column] = at - WIDTH;
    free -= 1;
    let best = Number.NEGATIVE_INFINITY;
    let low = -beta;
    for (let i = 0; i < COLUMNS && low < -alpha; i += 1) {
      const reply = COLUMN_ORDER[i];
      if (next[reply] < WIDTH) continue;
      const value = worth(reply, 3 - mark, ahead - 1, low, -alpha);
      if (value > best) best = value;
      if (value > low) low = value;
    }
    cells[at] = 0;
    next[column] = at;
    free += 1;
    return -best;
  };

  let best = Number.NEGATIVE_INFINITY;
  let choice: number | null = null;
  for (const column of COLUMN_ORDER) {
    if (next[column] < WIDTH) continue;
    const value = worth(column, state.turnSeat + 1, depth - 1, best, Number.POSITIVE_INFINITY);
    if (value > best) {
      best = value;
      choice = column;
    }
    yield;
  }
  return choice;
}

/** By the set of a seat's cells, one bit each: whether it holds a line. */
const WON = Array.from({ length: 512 }, (_, cells) =>
  LINES[3].some((line) => line.every((cell) => cells & (1 << cell))),
);

export function searchTicTacToe(state: DuelState, depth: number): number | null {
  const cellsOf = (mark: number) =>
    state.board.reduce((cells, held, cell) => (held === mark ? cells | (1 << cell) : cells), 0);

  const worth = (own: number, other: number, ahead: number, alpha: number, beta: number): number => {
    if (WON[own]) return WIN + ahead;
    if (!ahead || (own | other) === 511) return 0;
    let best = Number.NEGATIVE_INFINITY;
    let low = -beta;
    for (let i = 0; i < 9 && low < -alpha; i += 1) {
      const bit = 1 << CELL_ORDER[i];
      if ((own | other) & bit) continue;
      const value = worth(other | bit, own, ahead - 1, low, -alpha);
      if (value > best) best = value;
      if (value > low) low = value;
    }
    return -best;
  };

  const own = cellsOf(state.turnSeat + 1);
  const other = cellsOf(2 - state.turnSeat);
  let best = Number.NEGATIVE_INFINITY;
  let choice: number | null = null;
  for (const cell of CELL_ORDER) {
    if ((own | other) & (1 << cell)) continue;
    const value = worth(own | (1 << cell), other, depth - 1, best, Number.POSITIVE_INFINITY);
    if (value > best) {
      best = value;
      choice = cell;
    }
  }
  return choice;
}
