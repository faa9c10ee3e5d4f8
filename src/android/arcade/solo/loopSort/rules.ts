// Shuttles pull blocks of one colour off a belt; a shuttle full of one colour leaves.

import { type Random, shuffled } from '@/core/random';
import type { Difficulty } from '../../difficulty';
import { lapOf, loopLevel } from './levels';

export { beltSpeed, LOOP_LEVELS, loopLevel } from './levels';

export const LOOP_COLORS = 6;

export interface BeltBlock {
  id: number;
  /** 0 to 5. */
  color: number;
}

export interface Shuttle {
  /** Colours, the last one on top. */
  blocks: readonly number[];
  /** It was completed and has left. */
  done: boolean;
}

export interface LoopState {
  level: number;
  capacity: number;
  belt: readonly BeltBlock[];
  shuttles: readonly Shuttle[];
  /** Most blocks that the belt may hold. */
  limit: number;
  valves: number;
  score: number;
  /** Shuttles completed in a row, each soon after the one before. */
  chain: number;
  /** When the last shuttle of this level was completed, in seconds; 0 before. */
  lastClear: number;
  nextId: number;
  over: boolean;
  ejects: number;
  /** Blocks that this level has paid for when they left the belt, and when they came back to it. */
  pulled: number;
  thrown: number;
  /** The last cleared level. */
  cleared?: { level: number; stars: number };
}

const LIMITS: Record<Difficulty, number> = { easy: 30, normal: 26, hard: 22 };
const CHAIN_SECONDS = 5;

type Carried = Pick<LoopState, 'score' | 'nextId' | 'cleared'>;

function build(state: Carried, level: number, difficulty: Difficulty, random: Random): LoopState {
  const { capacity, colors, stacks, limit } = loopLevel(level);
  const shifted = (color: number) => (color + level - 1) % LOOP_COLORS;
  const stacked = stacks.flat();
  const loose: number[] = [];
  for (let color = 0; color < colors; color += 1) {
    const missing = capacity - stacked.filter((other) => other === color).length;
    for (let i = 0; i < missing; i += 1) loose.push(shifted(color));
  }
  return {
    level,
    capacity,
    belt: shuffled(loose, random).map((color, i) => ({ id: state.nextId + i, color })),
    shuttles: stacks.map((stack) => ({ blocks: stack.map(shifted), done: false })),
    limit: Math.max(16, LIMITS[difficulty] + limit - 2 * lapOf(level), loose.length + 6),
    valves: 1,
    score: state.score,
    chain: 0,
    lastClear: 0,
    nextId: state.nextId + loose.length,
    over: false,
    ejects: 0,
    pulled: 0,
    thrown: 0,
    ...(state.cleared && { cleared: state.cleared }),
  };
}

export const startLoop = (difficulty: Difficulty, random: Random = Math.random, level = 1): LoopState =>
  build({ score: 0, nextId: 1 }, level, difficulty, random);

const isPure = (blocks: readonly number[]): boolean => blocks.every((color) => color === blocks[0]);

/** The colour that a shuttle collects: that of the first block on the belt while it is empty. */
function collects({ blocks }: Shuttle, { belt, capacity }: LoopState): number | undefined {
  if (blocks.length === 0) return belt[0]?.color;
  return blocks.length < capacity && isPure(blocks) ? blocks[0] : undefined;
}

const onBelt = ({ belt }: LoopState, color: number | undefined): number =>
  belt.filter((block) => block.color === color).length;

const withShuttle = (state: LoopState, index: number, shuttle: Shuttle): readonly Shuttle[] =>
  state.shuttles.map((other, i) => (i === index ? shuttle : other));

/** A level pays for each of its blocks once, or two taps in turn would bring points for ever. */
const unpaid = ({ capacity, shuttles }: LoopState, paid: number, blocks: number): number =>
  Math.min(blocks, capacity * shuttles.length - paid);

/** The top run of one colour goes back to the end of the belt. */
function eject(state: LoopState, index: number): LoopState {
  const { blocks } = state.shuttles[index];
  const color = blocks.at(-1)!;
  let left = blocks.length;
  while (left > 0 && blocks[left - 1] === color) left -= 1;
  const thrown = blocks.slice(left).map((_, i) => ({ id: state.nextId + i, color }));
  const belt = [...state.belt, ...thrown];
  const paid = unpaid(state, state.thrown, thrown.length);
  return {
    ...state,
    belt,
    shuttles: withShuttle(state, index, { blocks: blocks.slice(0, left), done: false }),
    score: state.score + 10 * paid,
    nextId: state.nextId + thrown.length,
    ejects: state.ejects + 1,
    thrown: state.thrown + paid,
    over: belt.length > state.limit,
  };
}

function pull(
  state: LoopState,
  index: number,
  color: number,
  now: number,
  difficulty: Difficulty,
  random: Random,
): LoopState {
  const { blocks } = state.shuttles[index];
  const room = state.capacity - blocks.length;
  const pulled = state.belt.filter((block) => block.color === color).slice(0, room);
  const held = [...blocks, ...pulled.map((block) => block.color)];
  const done = held.length === state.capacity && isPure(held);
  const paid = unpaid(state, state.pulled, pulled.length);
  const next: LoopState = {
    ...state,
    belt: state.belt.filter((block) => !pulled.includes(block)),
    shuttles: withShuttle(state, index, { blocks: done ? [] : held, done }),
    score: state.score + 35 * paid,
    pulled: state.pulled + paid,
  };
  if (!done) return next;
  const quick = state.lastClear !== 0 && now - state.lastClear <= CHAIN_SECONDS;
  const chain = quick ? state.chain + 1 : 1;
  const score = next.score + (220 + 40 * state.level) * chain;
  if (!next.shuttles.every((shuttle) => shuttle.done)) return { ...next, chain, lastClear: now, score };
  const par = state.shuttles.length + 2;
  const stars = state.ejects <= par ? 3 : state.ejects <= 2 * par ? 2 : 1;
  const cleared = { level: state.level, stars };
  return build({ ...next, score: score + 450, cleared }, state.level + 1, difficulty, random);
}

/** A shuttle takes what it collects off the belt, or else throws its top run back. `now` is in seconds. */
export function tapShuttle(
  state: LoopState,
  index: number,
  now: number,
  difficulty: Difficulty,
  random: Random = Math.random,
): LoopState {
  const shuttle = state.shuttles[index];
  if (state.over || !shuttle || shuttle.done) return state;
  const color = collects(shuttle, state);
  if (color !== undefined && onBelt(state, color) > 0)
    return pull(state, index, color, now, difficulty, random);
  return shuttle.blocks.length === 0 ? state : eject(state, index);
}

/** Taps the shuttle that gains most, or makes the belt longer when none gains anything. */
export function valve(
  state: LoopState,
  now: number,
  difficulty: Difficulty,
  random: Random = Math.random,
): LoopState {
  if (state.over || state.valves === 0) return state;
  const gains = state.shuttles.map((shuttle) =>
    shuttle.done
      ? 0
      : Math.min(state.capacity - shuttle.blocks.length, onBelt(state, collects(shuttle, state))),
  );
  const most = Math.max(...gains);
  const used = { ...state, valves: state.valves - 1 };
  return most > 0
    ? tapShuttle(used, gains.indexOf(most), now, difficulty, random)
    : { ...used, limit: state.limit + 4 };
}
