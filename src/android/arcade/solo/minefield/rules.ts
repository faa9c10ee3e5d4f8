// A field of hidden mines. The first dig is always safe, and below hard a shield takes one hit.

import { type Random, randomInt, shuffled } from '@/core/random';
import type { Difficulty } from '../../difficulty';

interface MineLevel {
  columns: number;
  leastRows: number;
  /** Mines per cell. */
  density: number;
  /** Points per opened cell. */
  points: number;
  bonus: number;
  /** Each second under par earns `rate` points on a win. */
  par: number;
  rate: number;
  shields: number;
}

export const MINE_LEVELS: Record<Difficulty, MineLevel> = {
  easy: { columns: 8, leastRows: 10, density: 0.125, points: 10, bonus: 500, par: 300, rate: 2, shields: 1 },
  normal: {
    columns: 9,
    leastRows: 13,
    density: 0.17,
    points: 15,
    bonus: 1200,
    par: 600,
    rate: 3,
    shields: 1,
  },
  hard: {
    columns: 10,
    leastRows: 16,
    density: 0.215,
    points: 25,
    bonus: 2500,
    par: 900,
    rate: 4,
    shields: 0,
  },
};

export const MOST_ROWS = 18;

export interface MineCell {
  mine: boolean;
  open: boolean;
  flag: boolean;
  /** Mines around it, known once they are planted. */
  near: number;
}

export interface MinefieldState {
  cols: number;
  rows: number;
  /** Mines. */
  count: number;
  /** By rows from the top. */
  cells: readonly MineCell[];
  /** The first dig places the mines. */
  planted: boolean;
  status: 'playing' | 'won' | 'lost';
  score: number;
  shields: number;
  hints: number;
  /** The cell that the last hint points at. */
  hinted: number | null;
}

export const mineColumns = (difficulty: Difficulty): number => MINE_LEVELS[difficulty].columns;

/** A new field, as high as `fitRows` if that is within reason. */
export function startMines(difficulty: Difficulty, fitRows = 0): MinefieldState {
  const { columns, leastRows, density, shields } = MINE_LEVELS[difficulty];
  const rows = Math.max(leastRows, Math.min(MOST_ROWS, fitRows));
  const cell: MineCell = { mine: false, open: false, flag: false, near: 0 };
  return {
    cols: columns,
    rows,
    count: Math.max(10, Math.round(columns * rows * density)),
    cells: Array.from({ length: columns * rows }, () => cell),
    planted: false,
    status: 'playing',
    score: 0,
    shields,
    hints: 2,
    hinted: null,
  };
}

const AROUND = [-1, 0, 1].flatMap((dy) => [-1, 0, 1].map((dx) => [dx, dy])).filter(([dx, dy]) => dx || dy);

export function neighbours({ cols, rows }: Pick<MinefieldState, 'cols' | 'rows'>, cell: number): number[] {
  const column = cell % cols;
  const row = Math.floor(cell / cols);
  return AROUND.filter(
    ([dx, dy]) => column + dx >= 0 && column + dx < cols && row + dy >= 0 && row + dy < rows,
  ).map(([dx, dy]) => cell + dy * cols + dx);
}

const flagsAround = (state: MinefieldState, cell: number): number =>
  neighbours(state, cell).filter((other) => state.cells[other].flag).length;

const isClosed = ({ open, flag }: MineCell): boolean => !open && !flag;

/** Mines everywhere but on and around the first cell, where there is room enough. */
function plant(state: MinefieldState, first: number, random: Random): MinefieldState {
  const zone = [first, ...neighbours(state, first)];
  const without = (spared: number[]) => [...state.cells.keys()].filter((cell) => !spared.includes(cell));
  const apart = without(zone);
  const places = apart.length >= state.count ? apart : without([first]);
  const mines = new Set(shuffled(places, random).slice(0, state.count));
  const cells = state.cells.map((cell, i) => ({
    ...cell,
    mine: mines.has(i),
    near: neighbours(state, i).filter((other) => mines.has(other)).length,
  }));
  return { ...state, cells, planted: true };
}

/** Opens the cell and, where no mine is near, what lies around it. Flags stop it. */
function flood(state: MinefieldState, from: number): { cells: MineCell[]; opened: number } {
  const cells = [...state.cells];
  const reached = new Set([from]);
  let opened = 0;
  for (const cell of reached) {
    if (!isClosed(cells[cell]) || cells[cell].mine) continue;
    cells[cell] = { ...cells[cell], open: true };
    opened += 1;
    if (cells[cell].near === 0) for (const next of neighbours(state, cell)) reached.add(next);
  }
  return { cells, opened };
}

function reveal(
  before: MinefieldState,
  cell: number,
  difficulty: Difficulty,
  seconds: number,
  random: Random,
): MinefieldState {
  if (before.status !== 'playing' || !isClosed(before.cells[cell])) return before;
  const state = before.planted ? before : plant(before, cell, random);
  if (state.cells[cell].mine) {
    if (state.shields > 0) {
      const cells = state.cells.map((other, i) => (i === cell ? { ...other, flag: true } : other));
      return { ...state, cells, shields: state.shields - 1 };
    }
    const cells = state.cells.map((other) => (other.mine && !other.flag ? { ...other, open: true } : other));
    return { ...state, cells, status: 'lost' };
  }
  const { points, bonus, par, rate } = MINE_LEVELS[difficulty];
  const { cells, opened } = flood(state, cell);
  const score = state.score + opened * points;
  if (!cells.every(({ mine, open }) => mine || open)) return { ...state, cells, score };
  return {
    ...state,
    cells: cells.map((other) => (other.mine ? { ...other, flag: true } : other)),
    status: 'won',
    score: score + bonus + Math.max(0, par - seconds) * rate,
  };
}

/** Opens a closed cell, or everything around an open one whose mines are all flagged. */
export function dig(
  state: MinefieldState,
  cell: number,
  difficulty: Difficulty,
  seconds: number,
  random: Random = Math.random,
): MinefieldState {
  if (state.status !== 'playing' || !state.cells[cell]) return state;
  const unmarked = state.hinted === null ? state : { ...state, hinted: null };
  const { open, near } = state.cells[cell];
  if (!open) return reveal(unmarked, cell, difficulty, seconds, random);
  if (near === 0 || flagsAround(state, cell) !== near) return unmarked;
  return neighbours(state, cell).reduce(
    (next, other) => reveal(next, other, difficulty, seconds, random),
    unmarked,
  );
}

export function flag(state: MinefieldState, cell: number): MinefieldState {
  if (state.status !== 'playing' || state.cells[cell]?.open !== false) return state;
  const cells = state.cells.map((other, i) => (i === cell ? { ...other, flag: !other.flag } : other));
  return { ...state, cells, hinted: null };
}

/** A safe cell: one that the numbers already give away, or else any, next to an open cell if there is one. */
function safeCell(state: MinefieldState, random: Random): number | undefined {
  const { cells, rows, cols } = state;
  if (!state.planted) return Math.floor(rows / 2) * cols + Math.floor(cols / 2);
  const isSafe = (cell: number) => isClosed(cells[cell]) && !cells[cell].mine;
  for (const [cell, { open, near }] of cells.entries()) {
    if (!open || near === 0 || flagsAround(state, cell) !== near) continue;
    const safe = neighbours(state, cell).find(isSafe);
    if (safe !== undefined) return safe;
  }
  const safe = [...cells.keys()].filter(isSafe);
  const edge = safe.filter((cell) => neighbours(state, cell).some((other) => cells[other].open));
  const choices = edge.length > 0 ? edge : safe;
  return choices[randomInt(choices.length, random)];
}

export function hint(state: MinefieldState, random: Random = Math.random): MinefieldState {
  if (state.status !== 'playing' || state.hints === 0) return state;
  const hinted = safeCell(state, random);
  return hinted === undefined ? state : { ...state, hints: state.hints - 1, hinted };
}
