// A snake on a board without edges, stage after stage. Times are in milliseconds.

import { type Random, randomInt } from '@/core/random';
import type { Difficulty } from '../../difficulty';
import { type Direction, OPPOSITE, STEPS } from '../directions';
import { stageTarget, wallsFor } from './stages';

export { STAGES, stageTarget, wallsFor } from './stages';

/** Something that lies on the board for a while. */
export interface Treat {
  cell: number;
  until: number;
}

export interface SnakeState {
  columns: number;
  rows: number;
  level: number;
  /** Foods eaten in this stage. */
  eaten: number;
  score: number;
  /** Cells by rows from the top, head first. */
  body: readonly number[];
  walls: readonly number[];
  food: number | null;
  bonus: Treat | null;
  shieldOrb: Treat | null;
  shield: boolean;
  /** The earliest times for the next bonus fruit and shield orb. */
  nextBonus: number;
  nextShield: number;
  direction: Direction;
  /** Turns waiting to be taken. */
  queued: readonly Direction[];
  combo: number;
  lastEat: number;
  over: boolean;
}

const COMBO_MS = 4500;

function emptyCell(state: SnakeState, random: Random): number | null {
  const taken = new Set([
    ...state.body,
    ...state.walls,
    state.food,
    state.bonus?.cell,
    state.shieldOrb?.cell,
  ]);
  const free = Array.from({ length: state.columns * state.rows }, (_, cell) => cell).filter(
    (cell) => !taken.has(cell),
  );
  return free.length > 0 ? free[randomInt(free.length, random)] : null;
}

/** Walls and a new snake of three; score, combo and a held shield go on. */
function loadStage(state: SnakeState, level: number, now: number, random: Random): SnakeState {
  const { columns, rows } = state;
  const walls = wallsFor(level, columns, rows);
  const middle = Math.floor(columns / 2);
  const cellAt = (row: number, x: number) => row * columns + ((x + columns) % columns);
  /** Room behind the snake and a few steps ahead of it. */
  const runway = (row: number) => Array.from({ length: 8 }, (_, i) => cellAt(row, middle - 3 + i));
  const usual = Math.max(2, rows - 4);
  const row =
    [usual, Math.floor(rows / 2), 2, rows - 2].find((y) => !runway(y).some((cell) => walls.has(cell))) ??
    usual;
  for (const cell of runway(row)) walls.delete(cell);
  const stage: SnakeState = {
    ...state,
    level,
    eaten: 0,
    body: [0, 1, 2].map((behind) => cellAt(row, middle - behind)),
    walls: [...walls],
    food: null,
    bonus: null,
    shieldOrb: null,
    nextBonus: now + 9000,
    nextShield: now + 15_000,
    direction: 'right',
    queued: [],
  };
  return { ...stage, food: emptyCell(stage, random) };
}

export function startSnake(
  columns: number,
  rows: number,
  now: number,
  random: Random = Math.random,
  level = 1,
): SnakeState {
  const blank: SnakeState = {
    columns,
    rows,
    level,
    eaten: 0,
    score: 0,
    body: [],
    walls: [],
    food: null,
    bonus: null,
    shieldOrb: null,
    shield: false,
    nextBonus: 0,
    nextShield: 0,
    direction: 'right',
    queued: [],
    combo: 0,
    lastEat: -1_000_000_000,
    over: false,
  };
  return loadStage(blank, level, now, random);
}

/** Queues a turn. A refused one leaves the very same state, so the step under way is not started again. */
export function steer(state: SnakeState, direction: Direction): SnakeState {
  const last = state.queued.at(-1) ?? state.direction;
  const refused =
    state.over || direction === last || direction === OPPOSITE[last] || state.queued.length >= 2;
  return refused ? state : { ...state, queued: [...state.queued, direction] };
}

/** Bonus fruits and shield orbs come and go. */
function withTreats(state: SnakeState, now: number, random: Random): SnakeState {
  const next = { ...state };
  if (next.bonus && now >= next.bonus.until) {
    next.bonus = null;
    next.nextBonus = now + 10_000;
  }
  if (next.shieldOrb && now >= next.shieldOrb.until) {
    next.shieldOrb = null;
    next.nextShield = now + 14_000;
  }
  if (!next.bonus && now >= next.nextBonus) {
    const cell = emptyCell(next, random);
    if (cell !== null) next.bonus = { cell, until: now + 8000 };
  }
  if (!next.shieldOrb && !next.shield && now >= next.nextShield) {
    const cell = emptyCell(next, random);
    if (cell !== null) next.shieldOrb = { cell, until: now + 10_000 };
  }
  return next;
}

function nextCell({ body, columns, rows }: SnakeState, direction: Direction): number {
  const [dx, dy] = STEPS[direction];
  const x = ((body[0] % columns) + dx + columns) % columns;
  const y = (Math.floor(body[0] / columns) + dy + rows) % rows;
  return y * columns + x;
}

/** The cell that the tail leaves is free, unless the snake is about to grow. */
const isCrash = ({ walls, body, food }: SnakeState, cell: number): boolean =>
  walls.includes(cell) ||
  body.slice(0, -1).includes(cell) ||
  (cell === body[body.length - 1] && cell === food);

export function stepSnake(state: SnakeState, now: number, random: Random = Math.random): SnakeState {
  if (state.over) return state;
  const direction = state.queued[0] ?? state.direction;
  const combo = now - state.lastEat > COMBO_MS ? 0 : state.combo;
  let next = withTreats({ ...state, direction, queued: state.queued.slice(1), combo }, now, random);
  const cell = nextCell(state, direction);
  if (isCrash(next, cell)) {
    if (!next.shield) return { ...next, over: true };
    next.shield = false;
  }

  const grown = [cell, ...state.body];
  const moved = grown.slice(0, -1);
  if (cell === next.shieldOrb?.cell)
    return { ...next, body: moved, shieldOrb: null, shield: true, nextShield: now + 20_000 };
  const isBonus = cell === next.bonus?.cell;
  if (!isBonus && cell !== next.food) return { ...next, body: moved };

  next = { ...next, body: grown, combo: Math.min(5, combo + 1), lastEat: now };
  next.score += (isBonus ? 3 : 1) + next.combo - 1;
  if (isBonus) return { ...next, bonus: null, nextBonus: now + 10_000 };
  next.eaten += 1;
  next.food = null;
  if (next.eaten >= stageTarget(next.level)) {
    next.score += 5 + 2 * next.level;
    return loadStage(next, next.level + 1, now, random);
  }
  next.food = emptyCell(next, random);
  return next.food === null ? { ...next, over: true } : next;
}

const PACE: Record<Difficulty, { floor: number; base: number; slope: number }> = {
  easy: { floor: 112, base: 205, slope: 4.5 },
  normal: { floor: 84, base: 175, slope: 5.5 },
  hard: { floor: 60, base: 130, slope: 5 },
};

/** The wait before the next step. */
export function stepMs({ score, level }: SnakeState, difficulty: Difficulty): number {
  const { floor, base, slope } = PACE[difficulty];
  return Math.max(floor, base - slope * (score + 2 * (level - 1)));
}
