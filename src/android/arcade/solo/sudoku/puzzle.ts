// Making Sudokus with exactly one solution, and counting solutions.

import { type Random, shuffled } from '@/core/random';
import type { Difficulty } from '../../difficulty';

export interface Unit {
  /** A letter for row, column or box, and its index. */
  name: string;
  cells: readonly number[];
}

const NINE = Array.from({ length: 9 }, (_, i) => i);
const CELLS = Array.from({ length: 81 }, (_, cell) => cell);

const rowOf = (cell: number) => Math.floor(cell / 9);
const columnOf = (cell: number) => cell % 9;
const boxOf = (cell: number) => 3 * Math.floor(cell / 27) + Math.floor((cell % 9) / 3);

/** The nine rows, columns and boxes: r0, c0, b0, r1 and so on. */
export const UNITS: readonly Unit[] = NINE.flatMap((i) => [
  { name: `r${i}`, cells: CELLS.filter((cell) => rowOf(cell) === i) },
  { name: `c${i}`, cells: CELLS.filter((cell) => columnOf(cell) === i) },
  { name: `b${i}`, cells: CELLS.filter((cell) => boxOf(cell) === i) },
]);

/** For each cell the twenty others that share a unit with it. */
export const PEERS: readonly (readonly number[])[] = CELLS.map((cell) =>
  CELLS.filter(
    (other) =>
      other !== cell &&
      (rowOf(other) === rowOf(cell) || columnOf(other) === columnOf(cell) || boxOf(other) === boxOf(cell)),
  ),
);

const ALL_DIGITS = 0b1111111110;

/** How many digits a mask holds. */
const SIZES = Uint8Array.from({ length: ALL_DIGITS + 1 }, (_, mask) => {
  let size = 0;
  for (let rest = mask; rest > 0; rest &= rest - 1) size += 1;
  return size;
});

export const sizeOf = (mask: number): number => SIZES[mask];

/** Bit d is set when digit d may go into the cell. */
export function candidates(board: readonly number[], cell: number): number {
  let mask = ALL_DIGITS;
  for (const peer of PEERS[cell]) mask &= ~(1 << board[peer]);
  return mask;
}

const ROW = Uint8Array.from(CELLS, rowOf);
const COLUMN = Uint8Array.from(CELLS, columnOf);
const BOX = Uint8Array.from(CELLS, boxOf);

/**
 * The number of solutions, at most `limit`. A search of more than `budget` steps counts as not unique. This is
 * what making a puzzle consists of, so it keeps the digits used in each row, column and box as masks.
 */
export function countSolutions(board: readonly number[], limit = 2, budget = 550): number {
  const rows = new Uint16Array(9);
  const columns = new Uint16Array(9);
  const boxes = new Uint16Array(9);
  const toggle = (cell: number, bit: number) => {
    rows[ROW[cell]] ^= bit;
    columns[COLUMN[cell]] ^= bit;
    boxes[BOX[cell]] ^= bit;
  };
  const empty: number[] = [];
  for (const cell of CELLS) {
    const bit = 1 << board[cell];
    if (board[cell] === 0) empty.push(cell);
    rows[ROW[cell]] |= bit;
    columns[COLUMN[cell]] |= bit;
    boxes[BOX[cell]] |= bit;
  }
  const filled = new Uint8Array(81);
  let steps = 0;
  let found = 0;

  const search = (left: number) => {
    steps += 1;
    if (steps > budget) {
      found = limit;
      return;
    }
    if (left === 0) {
      found += 1;
      return;
    }
    let best = 0;
    let bestMask = 0;
    let fewest = 10;
    for (let i = 0; i < empty.length && fewest > 1; i += 1) {
      const cell = empty[i];
      if (filled[cell]) continue;
      const mask = ALL_DIGITS & ~(rows[ROW[cell]] | columns[COLUMN[cell]] | boxes[BOX[cell]]);
      const size = SIZES[mask];
      if (size < fewest) {
        best = cell;
        bestMask = mask;
        fewest = size;
      }
    }
    filled[best] = 1;
    while (bestMask > 0 && found < limit) {
      const bit = bestMask & -bestMask;
      bestMask ^= bit;
      toggle(best, bit);
      search(left - 1);
      toggle(best, bit);
    }
    filled[best] = 0;
  };
  search(empty.length);
  return found;
}

/** The digits to leave; a puzzle ends above it when no further cell can go. */
export const GIVENS: Record<Difficulty, number> = { easy: 43, normal: 34, hard: 27 };

/** Lines in an order that keeps every line within its band of three. */
const lineOrder = (random: Random): number[] =>
  shuffled([0, 1, 2], random).flatMap((band) => shuffled([0, 1, 2], random).map((line) => 3 * band + line));

function makeSolution(random: Random): number[] {
  const digits = shuffled([1, 2, 3, 4, 5, 6, 7, 8, 9], random);
  const rowOrder = lineOrder(random);
  const columnOrder = lineOrder(random);
  const transpose = random() < 0.5;
  return CELLS.map((cell) => {
    const row = rowOrder[rowOf(cell)];
    const column = columnOrder[columnOf(cell)];
    const [a, b] = transpose ? [column, row] : [row, column];
    return digits[(a * 3 + Math.floor(a / 3) + b) % 9];
  });
}

export function makePuzzle(difficulty: Difficulty, random: Random): { solution: number[]; puzzle: number[] } {
  const solution = makeSolution(random);
  const puzzle = [...solution];
  const target = GIVENS[difficulty];
  let givens = 81;

  const remove = (cells: number[]) => {
    for (const cell of cells) puzzle[cell] = 0;
    if (countSolutions(puzzle) === 1) givens -= cells.length;
    else for (const cell of cells) puzzle[cell] = solution[cell];
  };
  for (const cell of shuffled(CELLS.slice(0, 41), random)) {
    if (givens <= target) break;
    remove(cell === 40 ? [cell] : [cell, 80 - cell]);
  }
  if (givens > target + 2) {
    for (const cell of shuffled(CELLS, random)) {
      if (givens <= target) break;
      if (puzzle[cell] !== 0) remove([cell]);
    }
  }
  return { solution, puzzle };
}
