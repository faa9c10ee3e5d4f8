// Pieces from a tray of three fill an 8 by 8 grid; full rows and columns are cleared.

import { type Random, randomInt } from '@/core/random';
import type { Difficulty } from '../../difficulty';
import { type BlockPiece, everyPiece, randomPiece } from './pieces';
import { stageGrid, stageTarget } from './stages';

export { stageTarget } from './stages';

export const SIZE = 8;

export interface BlocksState {
  /** 64 cells by rows from the top: 0 empty, else a colour. */
  grid: readonly number[];
  tray: readonly BlockPiece[];
  score: number;
  level: number;
  /** Lines cleared in this stage. */
  stageLines: number;
  combo: number;
  /** Placements since the last one that cleared a line. */
  quiet: number;
  rerolls: number;
  over: boolean;
}

const LINES: readonly (readonly number[])[] = ((places) => [
  ...places.map((row) => places.map((column) => row * SIZE + column)),
  ...places.map((column) => places.map((row) => row * SIZE + column)),
])([...Array(SIZE).keys()]);

const isInside = (place: number): boolean => place >= 0 && place < SIZE;

export const fits = (grid: readonly number[], piece: BlockPiece, column: number, row: number): boolean =>
  piece.cells.every(
    ([x, y]) => isInside(column + x) && isInside(row + y) && grid[(row + y) * SIZE + column + x] === 0,
  );

const fitsSomewhere = (grid: readonly number[], piece: BlockPiece): boolean =>
  grid.some((_, cell) => fits(grid, piece, cell % SIZE, Math.floor(cell / SIZE)));

const isOver = (grid: readonly number[], tray: readonly BlockPiece[]): boolean =>
  !tray.some((piece) => !piece.placed && fitsSomewhere(grid, piece));

/** Below hard, a tray that fits nowhere gets one piece that does, if any shape does. */
function drawTray(grid: readonly number[], difficulty: Difficulty, random: Random): BlockPiece[] {
  const tray = [0, 1, 2].map(() => randomPiece(difficulty, random));
  if (difficulty === 'hard' || !isOver(grid, tray)) return tray;
  const rescues = everyPiece(random).filter((piece) => fitsSomewhere(grid, piece));
  if (rescues.length > 0) tray[0] = rescues[randomInt(rescues.length, random)];
  return tray;
}

export function startBlocks(difficulty: Difficulty, random: Random = Math.random, level = 1): BlocksState {
  const grid = stageGrid(level);
  return {
    grid,
    tray: drawTray(grid, difficulty, random),
    score: 0,
    level,
    stageLines: 0,
    combo: 0,
    quiet: 0,
    rerolls: 1,
    over: false,
  };
}

/** Empties every full row and column, and scores them. */
function clearLines(state: BlocksState): BlocksState {
  const full = LINES.filter((line) => line.every((cell) => state.grid[cell] !== 0));
  if (full.length === 0) {
    const quiet = state.quiet + 1;
    return { ...state, quiet, combo: quiet >= 3 ? 0 : state.combo };
  }
  const grid = [...state.grid];
  for (const cell of full.flat()) grid[cell] = 0;
  const combo = state.combo + 1;
  const points = full.length * 10 * (1 + full.length) * combo;
  const cleared: BlocksState = {
    ...state,
    grid,
    combo,
    quiet: 0,
    stageLines: state.stageLines + full.length,
    score: state.score + points + (grid.every((cell) => cell === 0) ? 500 : 0),
  };
  if (cleared.stageLines < stageTarget(state.level)) return cleared;
  return {
    ...cleared,
    score: cleared.score + 250 + state.level * 60,
    level: state.level + 1,
    stageLines: 0,
    grid: stageGrid(state.level + 1),
    rerolls: 1,
  };
}

/** Puts a piece of the tray with its top left corner at the column and row. */
export function place(
  state: BlocksState,
  slot: number,
  column: number,
  row: number,
  difficulty: Difficulty,
  random: Random = Math.random,
): BlocksState {
  const piece = state.tray[slot];
  if (state.over || !piece || piece.placed || !fits(state.grid, piece, column, row)) return state;
  const grid = [...state.grid];
  for (const [x, y] of piece.cells) grid[(row + y) * SIZE + column + x] = piece.color;
  const next = clearLines({ ...state, grid, score: state.score + piece.cells.length });
  const left = state.tray.map((other, i) => (i === slot ? { ...other, placed: true } : other));
  const tray = left.every(({ placed }) => placed) ? drawTray(next.grid, difficulty, random) : left;
  return { ...next, tray, over: isOver(next.grid, tray) };
}

/** Three new pieces for those left in the tray. */
export function reroll(
  state: BlocksState,
  difficulty: Difficulty,
  random: Random = Math.random,
): BlocksState {
  if (state.over || state.rerolls === 0 || state.tray.every(({ placed }) => placed)) return state;
  const tray = drawTray(state.grid, difficulty, random);
  return { ...state, tray, rerolls: state.rerolls - 1, over: isOver(state.grid, tray) };
}

/** The piece that a tap on the grid places: the chosen one, or the first that is left. */
export const activeSlot = (tray: readonly BlockPiece[], chosen: number): number =>
  tray[chosen]?.placed === false ? chosen : tray.findIndex(({ placed }) => !placed);

export interface DragPlace {
  /** Where the piece floats on the screen: centred on the finger and a cell above it. */
  left: number;
  top: number;
  /** The nearest place on the grid, which may hang over its edge. */
  column: number;
  row: number;
}

export function dragPlace(
  piece: BlockPiece,
  finger: { x: number; y: number },
  grid: { x: number; y: number },
  cell: number,
): DragPlace {
  const left = finger.x - (piece.width * cell) / 2;
  const top = finger.y - piece.height * cell - cell;
  return {
    left,
    top,
    column: Math.round((left - grid.x) / cell),
    row: Math.round((top - grid.y) / cell),
  };
}
