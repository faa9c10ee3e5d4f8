// Shooters run around a mosaic and take out the cells of their colour.

import { type Random, randomInt, shuffled } from '@/core/random';
import type { Difficulty } from '../../difficulty';
import { flowLevel } from './levels';
import { ray, TRACK } from './track';

export { flowLevel } from './levels';
export { GRID, ray, TRACK } from './track';

/** Places for shooters that came home with shots left. */
export const DOCK = 5;
export const FLOW_COLORS = 6;
/** Shooters of the queue that can be launched. */
export const READY = 4;
export const MOST_RUNNING = 5;
/** Cells to hit for an overcharged shot. */
export const FULL_CHARGE = 12;

export interface Shooter {
  id: number;
  /** 0 to 5. */
  color: number;
  /** Shots left. */
  ammo: number;
}

export interface RunningShooter extends Shooter {
  /** How far around the track it is, in places. */
  progress: number;
  /** The last place it fired from, -1 before. */
  fired: number;
}

export interface FlowState {
  level: number;
  /** 100 colours by rows from the top, null for an empty cell. */
  grid: readonly (number | null)[];
  queue: readonly Shooter[];
  dock: readonly Shooter[];
  running: readonly RunningShooter[];
  score: number;
  charge: number;
  /** The next shot is overcharged. */
  charged: boolean;
  nextId: number;
  over: boolean;
  /** The fullest that the dock has been in this level. */
  peak: number;
  /** The last cleared level. */
  cleared?: { level: number; stars: number };
}

/** Places per second. */
export const runSpeed = (difficulty: Difficulty): number => ({ easy: 12, normal: 15, hard: 18 })[difficulty];

/** The colours that can be hit from the track. */
export function exposed(grid: FlowState['grid']): Set<number> {
  const colors = new Set<number>();
  for (let position = 0; position < TRACK; position += 1) {
    const first = ray(position).find((cell) => grid[cell] !== null);
    if (first !== undefined) colors.add(grid[first]!);
  }
  return colors;
}

/** The shots for all cells of a colour, in shooters of at most `largest`. */
function cutShots(cells: number, largest: number, random: Random): number[] {
  const shots: number[] = [];
  let left = cells;
  while (left > 0) {
    const ammo =
      left <= largest ? left : Math.max(5, Math.min(largest, Math.floor(left / 2) + randomInt(3, random)));
    shots.push(ammo);
    left -= ammo;
  }
  return shots;
}

type Carried = Pick<FlowState, 'score' | 'charge' | 'charged' | 'nextId' | 'cleared'>;

function build(state: Carried, level: number, difficulty: Difficulty, random: Random): FlowState {
  const { art, chunk } = flowLevel(level);
  const shift = Math.floor((level - 1) / 15);
  const grid = [...art.join('')].map((mark) =>
    mark === '.' ? null : (Number(mark) - 1 + shift) % FLOW_COLORS,
  );
  const open = exposed(grid);
  const largest = Math.max(6, difficulty === 'hard' ? chunk - 2 : chunk);
  const front: Shooter[] = [];
  const back: Shooter[] = [];
  let { nextId } = state;
  for (let color = 0; color < FLOW_COLORS; color += 1) {
    const cells = grid.filter((cell) => cell === color).length;
    for (const ammo of cutShots(cells, largest, random)) {
      (open.has(color) ? front : back).push({ id: nextId, color, ammo });
      nextId += 1;
    }
  }
  const first = shuffled(front, random);
  const last = shuffled(back, random);
  return {
    level,
    grid,
    queue: [...first.slice(0, 3), ...shuffled([...first.slice(3), ...last], random)],
    dock: [],
    running: [],
    score: state.score,
    charge: state.charge,
    charged: state.charged,
    nextId,
    over: false,
    peak: 0,
    ...(state.cleared && { cleared: state.cleared }),
  };
}

export const startFlow = (difficulty: Difficulty, random: Random = Math.random, level = 1): FlowState =>
  build({ score: 0, charge: 0, charged: false, nextId: 1 }, level, difficulty, random);

/** Sends a shooter from the dock or the front of the queue onto the track. */
export function launch(state: FlowState, id: number): FlowState {
  const shooter = [...state.queue.slice(0, READY), ...state.dock].find((waiting) => waiting.id === id);
  if (state.over || !shooter || state.running.length >= MOST_RUNNING) return state;
  const others = (waiting: readonly Shooter[]) => waiting.filter((other) => other !== shooter);
  return {
    ...state,
    queue: others(state.queue),
    dock: others(state.dock),
    running: [...state.running, { ...shooter, progress: 0, fired: -1 }],
  };
}

/** The cells that a shot of the colour takes: the first it meets, or up to three when overcharged. */
function hits(grid: FlowState['grid'], position: number, color: number, most: number): number[] {
  const taken: number[] = [];
  for (const cell of ray(position)) {
    if (grid[cell] === null) continue;
    if (grid[cell] !== color) break;
    taken.push(cell);
    if (taken.length === most) break;
  }
  return taken;
}

type Firing = Pick<FlowState, 'score' | 'charge' | 'charged'>;

/** Moves a shooter on and has it fire at every place it passes. Takes what it hits out of the grid. */
function fire(
  grid: (number | null)[],
  shooter: RunningShooter,
  advance: number,
  reverse: boolean,
  before: Firing,
): Firing & { shooter: RunningShooter } {
  let { score, charge, charged } = before;
  let { ammo, fired } = shooter;
  const progress = shooter.progress + advance;
  const end = Math.min(TRACK - 1, Math.floor(progress));
  for (let place = Math.floor(shooter.progress) + 1; place <= end && ammo > 0; place += 1) {
    fired = place;
    const taken = hits(grid, reverse ? TRACK - 1 - place : place, shooter.color, charged ? 3 : 1);
    if (taken.length === 0) continue;
    for (const cell of taken) grid[cell] = null;
    ammo -= 1;
    score += 25 * taken.length + (charged ? 120 : 0);
    charge = charged ? 0 : charge + taken.length;
    charged = charge >= FULL_CHARGE;
    if (charged) charge = 0;
  }
  return { score, charge, charged, shooter: { ...shooter, ammo, progress, fired } };
}

const starsFor = (peak: number) => (peak <= 1 ? 3 : peak <= 3 ? 2 : 1);

/** Whether no shooter that could be launched has anything to hit. */
function isStuck({ grid, dock, queue, running }: FlowState): boolean {
  if (running.length > 0 || dock.length < DOCK) return false;
  const open = exposed(grid);
  return ![...dock, ...queue.slice(0, READY)].some(({ color }) => open.has(color));
}

/** Moves every running shooter on, in the order of their launch. */
export function runFlow(
  state: FlowState,
  advance: number,
  difficulty: Difficulty,
  random: Random = Math.random,
): FlowState {
  if (state.over || state.running.length === 0) return state;
  const { reverse } = flowLevel(state.level);
  const grid = [...state.grid];
  const dock = [...state.dock];
  const running: RunningShooter[] = [];
  let { score, charge, charged, peak } = state;
  const after = (): FlowState => ({ ...state, grid, dock, running, score, charge, charged, peak });

  for (const started of state.running) {
    const shot = fire(grid, started, advance, reverse, { score, charge, charged });
    const { id, color, ammo, progress } = shot.shooter;
    ({ score, charge, charged } = shot);
    if (ammo === 0) score += 60;
    else if (progress < TRACK) running.push(shot.shooter);
    else if (dock.length === DOCK) return { ...after(), over: true };
    else {
      dock.push({ id, color, ammo });
      peak = Math.max(peak, dock.length);
    }
  }

  const next = after();
  if (grid.some((cell) => cell !== null)) return isStuck(next) ? { ...next, over: true } : next;
  const cleared = { level: state.level, stars: starsFor(peak) };
  const won = { ...next, score: score + 500 + 80 * state.level, cleared };
  return build(won, state.level + 1, difficulty, random);
}
