// Falling blocks in a well of ten by twenty cells. Every operation answers a new state, or the very same one
// when it does not apply.

import { type Random, shuffled } from '@/core/random';
import type { Difficulty } from '../../difficulty';

export const COLS = 10;
export const ROWS = 20;

/** From 1: the I, O, T, S, Z, J and L piece. */
export type StackKind = number;

export interface StackPiece {
  kind: StackKind;
  /** The well cell of the box's top left corner; above the top y is negative. */
  x: number;
  y: number;
  /** Clockwise quarter turns. */
  turn: number;
}

export interface StackState {
  /** Row by row from the top: 0 is empty, else the kind that left the cell there. */
  board: readonly number[];
  piece: StackPiece;
  /** The first one comes next. */
  next: readonly StackKind[];
  /** Taken from its end. */
  bag: readonly StackKind[];
  held: StackKind | null;
  canHold: boolean;
  score: number;
  lines: number;
  level: number;
  /** Locks in a row that cleared a line. */
  chain: number;
  /** Difficult clears in a row: T-spins and four rows at once. */
  backToBack: number;
  /** The last thing that happened to the piece was a rotation. */
  rotated: boolean;
  over: boolean;
}

type Cell = readonly [x: number, y: number];

const I = 1;
const O = 2;
const T = 3;

/** The top rows of each kind's box; a box is as high as it is wide. */
const SHAPES = ['.... ####', '.##. .##.', '.#. ###', '.## ##.', '##. .##', '#.. ###', '..# ###'];
const KINDS = SHAPES.map((_, i) => i + 1);

const boxOf = (kind: StackKind) => SHAPES[kind - 1].indexOf(' ');

/** The cells of each kind in its box, for each of the four turns. */
const TURNS: readonly Cell[][][] = SHAPES.map((shape, i) => {
  const box = boxOf(i + 1);
  let cells = shape
    .split(' ')
    .flatMap((row, y) => [...row].flatMap((cell, x): Cell[] => (cell === '#' ? [[x, y]] : [])));
  return [0, 1, 2, 3].map(() => {
    const now = cells;
    cells = cells.map(([x, y]) => [box - 1 - y, x]);
    return now;
  });
});

/** Where a turned piece may go, in the order in which it is tried; a negative y lifts it. */
const KICKS: readonly Cell[] = [
  [0, 0],
  [-1, 0],
  [1, 0],
  [0, -1],
  [-1, -1],
  [1, -1],
  [0, -2],
];
const LONG_KICKS: readonly Cell[] = [
  [0, 0],
  [-2, 0],
  [1, 0],
  [-1, 0],
  [2, 0],
  [0, -1],
  [0, -2],
];

/** By cleared rows. */
const LINE_POINTS = [0, 100, 300, 500, 800];
const SPIN_POINTS = [400, 800, 1200, 1600, 1600];
const GRAVITY_MS: Record<Difficulty, number> = { easy: 860, normal: 580, hard: 340 };

export const gravityMs = (level: number, difficulty: Difficulty): number =>
  Math.max(80, GRAVITY_MS[difficulty] * 0.88 ** (level - 1));

/** The piece's cells in the well. */
export const cellsOf = ({ kind, x, y, turn }: StackPiece): Cell[] =>
  TURNS[kind - 1][kind === O ? 0 : turn].map(([cx, cy]) => [x + cx, y + cy]);

const valid = (board: readonly number[], piece: StackPiece): boolean =>
  cellsOf(piece).every(([x, y]) => x >= 0 && x < COLS && y < ROWS && (y < 0 || board[y * COLS + x] === 0));

const moved = (piece: StackPiece, dx: number, dy: number): StackPiece => ({
  ...piece,
  x: piece.x + dx,
  y: piece.y + dy,
});

export const grounded = ({ board, piece }: StackState): boolean => !valid(board, moved(piece, 0, 1));

/** The row that the piece would reach by dropping straight down. */
export function ghostY({ board, piece }: StackState): number {
  let { y } = piece;
  while (valid(board, { ...piece, y: y + 1 })) y += 1;
  return y;
}

/** Each bag holds every kind once. */
function draw(bag: readonly StackKind[], random: Random): [kind: StackKind, bag: StackKind[]] {
  const full = bag.length > 0 ? bag : shuffled(KINDS, random);
  return [full[full.length - 1], full.slice(0, -1)];
}

function spawn(state: StackState, kind: StackKind): StackState {
  const piece = { kind, x: Math.floor((COLS - boxOf(kind)) / 2), y: kind === I ? -1 : 0, turn: 0 };
  return { ...state, piece, rotated: false, over: !valid(state.board, piece) };
}

function spawnNext(state: StackState, random: Random): StackState {
  const [kind, bag] = draw(state.bag, random);
  const [first, ...rest] = state.next;
  return spawn({ ...state, bag, next: [...rest, kind] }, first);
}

export function startStack(random: Random = Math.random): StackState {
  const [first, bag] = draw([], random);
  const state: StackState = {
    board: Array(COLS * ROWS).fill(0),
    piece: { kind: first, x: 0, y: 0, turn: 0 },
    next: bag.slice(-3).reverse(),
    bag: bag.slice(0, -3),
    held: null,
    canHold: true,
    score: 0,
    lines: 0,
    level: 1,
    chain: 0,
    backToBack: 0,
    rotated: false,
    over: false,
  };
  return spawn(state, first);
}

export function shift(state: StackState, dx: number): StackState {
  const piece = moved(state.piece, dx, 0);
  return state.over || !valid(state.board, piece) ? state : { ...state, piece, rotated: false };
}

export function rotate(state: StackState): StackState {
  const { board, piece, over } = state;
  if (over || piece.kind === O) return state;
  const turned = { ...piece, turn: (piece.turn + 1) % 4 };
  const fitting = (piece.kind === I ? LONG_KICKS : KICKS)
    .map(([dx, dy]) => moved(turned, dx, dy))
    .find((candidate) => valid(board, candidate));
  return fitting ? { ...state, piece: fitting, rotated: true } : state;
}

/** One row down; a soft drop is one that the player asked for. */
export function fall(state: StackState, soft = false): StackState {
  if (state.over || grounded(state)) return state;
  return {
    ...state,
    piece: moved(state.piece, 0, 1),
    rotated: false,
    score: state.score + (soft ? 1 : 0),
  };
}

/** A T piece turned into a place where at least three corners around its centre are blocked. */
function isTSpin({ board, piece, rotated }: StackState): boolean {
  if (piece.kind !== T || !rotated) return false;
  const corners = [0, 2].flatMap((cx) => [0, 2].map((cy) => [piece.x + cx, piece.y + cy]));
  const blocked = corners.filter(
    ([x, y]) => x < 0 || x >= COLS || y >= ROWS || (y >= 0 && board[y * COLS + x] !== 0),
  );
  return blocked.length >= 3;
}

function rowsWith(board: readonly number[], piece: StackPiece): number[][] {
  const filled = [...board];
  for (const [x, y] of cellsOf(piece)) filled[y * COLS + x] = piece.kind;
  return Array.from({ length: ROWS }, (_, y) => filled.slice(y * COLS, (y + 1) * COLS));
}

/** The rows that the piece fills by dropping straight down. */
export const rowsFilled = (state: StackState): number[] =>
  rowsWith(state.board, { ...state.piece, y: ghostY(state) }).flatMap((row, y) =>
    row.includes(0) ? [] : [y],
  );

/** The board with the piece in it, without its full rows. */
function settled({ board, piece }: StackState): { board: number[]; cleared: number } {
  const left = rowsWith(board, piece).filter((row) => row.includes(0));
  const cleared = ROWS - left.length;
  return { board: [...Array<number>(cleared * COLS).fill(0), ...left.flat()], cleared };
}

export function lock(state: StackState, random: Random = Math.random): StackState {
  if (state.over) return state;
  if (cellsOf(state.piece).some(([, y]) => y < 0)) return { ...state, over: true };
  const spin = isTSpin(state);
  const { board, cleared } = settled(state);
  const next = { ...state, board, canHold: true };
  if (cleared === 0) {
    next.chain = 0;
    if (spin) next.score += SPIN_POINTS[0] * state.level;
    return spawnNext(next, random);
  }
  let points = (spin ? SPIN_POINTS : LINE_POINTS)[cleared] * state.level;
  next.backToBack = spin || cleared === 4 ? state.backToBack + 1 : 0;
  if (next.backToBack >= 2) points = Math.floor((points * 3) / 2);
  next.chain = state.chain + 1;
  next.score += points + 50 * (next.chain - 1) * state.level;
  next.lines += cleared;
  next.level = 1 + Math.floor(next.lines / 10);
  return spawnNext(next, random);
}

export function hardDrop(state: StackState, random: Random = Math.random): StackState {
  if (state.over) return state;
  const y = ghostY(state);
  const score = state.score + 2 * (y - state.piece.y);
  return lock({ ...state, piece: { ...state.piece, y }, score }, random);
}

/** Swaps the piece with the held one, once for each piece. */
export function hold(state: StackState, random: Random = Math.random): StackState {
  if (state.over || !state.canHold) return state;
  const next = { ...state, held: state.piece.kind, canHold: false };
  return state.held === null ? spawnNext(next, random) : spawn(next, state.held);
}
