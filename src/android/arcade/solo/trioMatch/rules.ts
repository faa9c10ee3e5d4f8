// Tokens in layers, a dock of seven, three of a kind leave. Every operation answers a new state, or the very
// same one when it does not apply.

import { type Random, shuffled } from '@/core/random';
import type { Difficulty } from '../../difficulty';
import { point } from './layouts';
import { levelOf, TOKEN_KINDS, type TokenSets, TRIO_LEVELS } from './levels';

export { levelOf, TOKEN_KINDS, TRIO_LEVELS };

export const DOCK = 7;
/** A token's radius as a fraction of the board's width. */
export const RADIUS = 0.068;

export interface TrioToken {
  id: number;
  kind: number;
  /** 0 lies at the bottom. */
  layer: number;
  x: number;
  y: number;
}

export interface TrioState {
  level: number;
  pile: readonly TrioToken[];
  dock: readonly TrioToken[];
  /** The last tokens moved into the dock, oldest first. */
  picked: readonly TrioToken[];
  /** Tokens still to match, by kind. */
  goals: Readonly<Record<number, number>>;
  score: number;
  /** Seconds since the start of the game. */
  time: number;
  timeLeft: number;
  /** What `timeLeft` was when the level began. */
  budget: number;
  /** The number of the last match in a run of quick ones. */
  combo: number;
  /** Quick matches counted towards the next fever. */
  chain: number;
  lastMatch: number;
  /** The times at which the fever ends and until which the countdown stands still. */
  fever: number;
  frozen: number;
  undos: number;
  shuffles: number;
  magnets: number;
  freezes: number;
  nextId: number;
  over: boolean;
  /** The last cleared level; a new value each time. */
  cleared?: { level: number; stars: number };
}

const SET = 3;
const MAX_PICKED = 12;
const MAX_UNDOS = 3;
const MAX_SHUFFLES = 2;
const QUICK_SECONDS = 4.5;
const FEVER_SECONDS = 8;
const FREEZE_SECONDS = 10;
/** Tokens of higher layers cover those within this distance, in board widths. */
const COVER_DISTANCE = 1.4 * RADIUS;
const EXTRA_TIME: Record<Difficulty, number> = { easy: 18, normal: 0, hard: -14 };

const layersOf = (level: number) => Math.max(2, levelOf(level).layers);

/** Lays out a level; what the game has gathered so far stays. */
function build(state: TrioState, level: number, difficulty: Difficulty, random: Random): TrioState {
  const { goals, decoys, shape, time } = levelOf(level);
  const round = Math.floor((level - 1) / TRIO_LEVELS.length);
  const wanted = goals.map(([kind, sets]): TokenSets => [kind, sets + Math.min(1, round)]);
  const kinds = [...wanted, ...decoys].flatMap(([kind, sets]) => Array<number>(sets * SET).fill(kind));
  const layers = layersOf(level);
  const pile = shuffled(kinds, random).map((kind, i, { length: n }) => {
    const layer = Math.min(layers - 1, Math.floor((i * layers) / n));
    return { id: state.nextId + i, kind, layer, ...point(shape, i, n, layer, layers, random) };
  });
  const budget = Math.max(48, time + EXTRA_TIME[difficulty] - 6 * round);
  return {
    ...state,
    level,
    pile,
    dock: [],
    picked: [],
    goals: Object.fromEntries(wanted.map(([kind, sets]) => [kind, sets * SET])),
    timeLeft: budget,
    budget,
    magnets: 1,
    freezes: 1,
    fever: 0,
    chain: 0,
    frozen: 0,
    nextId: state.nextId + pile.length,
  };
}

export function startTrio(difficulty: Difficulty, random: Random = Math.random, startLevel = 1): TrioState {
  const game: TrioState = {
    level: startLevel,
    pile: [],
    dock: [],
    picked: [],
    goals: {},
    score: 0,
    time: 0,
    timeLeft: 0,
    budget: 0,
    combo: 0,
    chain: 0,
    lastMatch: -99,
    fever: 0,
    frozen: 0,
    undos: difficulty === 'hard' ? 2 : MAX_UNDOS,
    shuffles: difficulty === 'hard' ? 1 : MAX_SHUFFLES,
    magnets: 1,
    freezes: 1,
    nextId: 1,
    over: false,
  };
  return build(game, startLevel, difficulty, random);
}

/** `aspect` is the board's height divided by its width. */
export const covered = (pile: readonly TrioToken[], token: TrioToken, aspect: number): boolean =>
  pile.some((other) => {
    if (other.layer <= token.layer) return false;
    const dx = other.x - token.x;
    const dy = (other.y - token.y) * aspect;
    return Math.sqrt(dx * dx + dy * dy) < COVER_DISTANCE;
  });

const starsFor = ({ timeLeft, budget }: TrioState): number => {
  const left = timeLeft / Math.max(1, budget);
  if (left >= 0.5) return 3;
  return left >= 0.25 ? 2 : 1;
};

/** Scores a three that has just left; the last one needed brings the next level. */
function complete(state: TrioState, kind: number, difficulty: Difficulty, random: Random): TrioState {
  const { time } = state;
  const next = { ...state, lastMatch: time };
  next.combo = time - state.lastMatch <= QUICK_SECONDS ? state.combo + 1 : 1;
  next.chain = next.combo === 1 ? 1 : state.chain + 1;
  if (time >= state.fever && next.chain >= 3) {
    next.fever = time + FEVER_SECONDS;
    next.chain = 0;
  }
  const mult = time < next.fever ? 2 : 1;
  const needed = state.goals[kind] ?? 0;
  if (needed === 0) {
    next.score += (60 + 20 * next.combo) * mult;
    return next;
  }
  next.score += (150 + 40 * next.combo) * mult;
  next.goals = { ...state.goals, [kind]: Math.max(0, needed - SET) };
  if (Object.values(next.goals).some((left) => left > 0)) return next;

  next.score += (400 + 12 * state.timeLeft) * mult;
  next.undos = Math.min(MAX_UNDOS, state.undos + 1);
  next.shuffles = Math.min(MAX_SHUFFLES, state.shuffles + 1);
  next.cleared = { level: state.level, stars: starsFor(state) };
  return build(next, state.level + 1, difficulty, random);
}

export function pickToken(
  state: TrioState,
  id: number,
  aspect: number,
  difficulty: Difficulty,
  random: Random = Math.random,
): TrioState {
  const token = state.pile.find((each) => each.id === id);
  if (state.over || !token || covered(state.pile, token, aspect)) return state;
  const last = state.dock.map(({ kind }) => kind).lastIndexOf(token.kind);
  const at = last < 0 ? state.dock.length : last + 1;
  const dock = [...state.dock.slice(0, at), token, ...state.dock.slice(at)];
  const next = {
    ...state,
    pile: state.pile.filter((each) => each !== token),
    picked: [...state.picked, token].slice(-MAX_PICKED),
  };
  const rest = dock.filter(({ kind }) => kind !== token.kind);
  if (dock.length - rest.length === SET)
    return complete({ ...next, dock: rest }, token.kind, difficulty, random);
  return { ...next, dock, over: dock.length >= DOCK };
}

/** One second of game time. */
export function secondTrio(state: TrioState): TrioState {
  if (state.over) return state;
  const time = state.time + 1;
  const isSlow = time - state.lastMatch > QUICK_SECONDS;
  const timeLeft = time > state.frozen ? Math.max(0, state.timeLeft - 1) : state.timeLeft;
  return {
    ...state,
    time,
    timeLeft,
    combo: isSlow ? 0 : state.combo,
    chain: isSlow ? 0 : state.chain,
    over: timeLeft === 0,
  };
}

/** The last pick goes back to where it lay, unless it has been matched. */
export function undoTrio(state: TrioState): TrioState {
  const token = state.picked.at(-1);
  const dock = state.dock.filter(({ id }) => id !== token?.id);
  if (state.over || state.undos === 0 || !token || dock.length === state.dock.length) return state;
  return {
    ...state,
    pile: [...state.pile, token],
    dock,
    picked: state.picked.slice(0, -1),
    undos: state.undos - 1,
  };
}

export function shuffleTrio(state: TrioState, random: Random = Math.random): TrioState {
  const { pile, level } = state;
  if (state.over || state.shuffles === 0 || pile.length === 0) return state;
  const { shape } = levelOf(level);
  const scattered = pile.map((token, i) => ({
    ...token,
    ...point(shape, i, pile.length, token.layer, layersOf(level), random),
  }));
  return { ...state, pile: scattered, shuffles: state.shuffles - 1 };
}

/** Completes one three from the dock and the tokens that lie free, of a goal kind if it can. */
export function magnetTrio(
  state: TrioState,
  aspect: number,
  difficulty: Difficulty,
  random: Random = Math.random,
): TrioState {
  if (state.over || state.magnets === 0) return state;
  const free = state.pile.filter((token) => !covered(state.pile, token, aspect));
  const isGoal = (kind: number) => (state.goals[kind] ?? 0) > 0;
  const [choice] = TOKEN_KINDS.map((_, kind) => {
    const need = SET - state.dock.filter((token) => token.kind === kind).length;
    return { kind, need, tokens: free.filter((token) => token.kind === kind).slice(0, need) };
  })
    .filter(({ need, tokens }) => tokens.length === need)
    .sort((a, b) => Number(isGoal(b.kind)) - Number(isGoal(a.kind)) || a.need - b.need || a.kind - b.kind);
  if (!choice) return state;
  const next = {
    ...state,
    pile: state.pile.filter((token) => !choice.tokens.includes(token)),
    dock: state.dock.filter(({ kind }) => kind !== choice.kind),
    magnets: state.magnets - 1,
  };
  return complete(next, choice.kind, difficulty, random);
}

/** The countdown stands still for a while. */
export function freezeTrio(state: TrioState): TrioState {
  if (state.over || state.freezes === 0 || state.time < state.frozen) return state;
  return { ...state, frozen: state.time + FREEZE_SECONDS, freezes: state.freezes - 1 };
}
