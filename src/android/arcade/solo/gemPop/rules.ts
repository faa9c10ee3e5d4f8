// Neighbouring gems change places to make lines of three or more. A turn starts with `swapGems` or `smash`;
// then `settle` and `cascade` follow each other until no burst comes back.

import { type Random, randomInt } from '@/core/random';
import type { Difficulty } from '../../difficulty';
import {
  area,
  areNeighbours,
  COLS,
  cellsOfKind,
  chained,
  columnCells,
  exchanged,
  findMatches,
  findMove,
  type Gem,
  type GemBurst,
  type Grid,
  ROWS,
  rowCells,
} from './board';

export { COLS, findMatches, findMove, type Gem, type GemBurst } from './board';

export interface GemState {
  rows: number;
  /** Kinds of gems in play. */
  colors: number;
  grid: Grid;
  score: number;
  /** Moves left. */
  moves: number;
  level: number;
  /** The score that raises the level next. */
  target: number;
  /** Cells cleared towards the next hammer. */
  hammer: number;
  hammerReady: boolean;
  /** 0 at rest, 1 for the player's own burst, one more for each wave after it. */
  depth: number;
  nextId: number;
  over: boolean;
}

/** Cleared cells that a hammer costs. */
export const HAMMER_COST = 30;

const GOALS: Record<
  Difficulty,
  { colors: number; moves: number; target: number; step: number; per: number; bonus: number }
> = {
  easy: { colors: 5, moves: 30, target: 800, step: 700, per: 200, bonus: 14 },
  normal: { colors: 6, moves: 25, target: 1000, step: 900, per: 250, bonus: 12 },
  hard: { colors: 6, moves: 20, target: 1300, step: 1100, per: 300, bonus: 10 },
};

const FRESH_BOARDS = 24;

/** A board without lines, and with a move if one of the attempts has any. */
function freshBoard(state: GemState, random: Random): GemState {
  let { nextId } = state;
  let grid: Gem[] = [];
  for (let attempt = 0; attempt < FRESH_BOARDS; attempt += 1) {
    grid = [];
    for (let cell = 0; cell < COLS * ROWS; cell += 1) {
      const isPair = (a: number, b: number) => grid[a]?.kind === grid[b]?.kind;
      const left = cell % COLS >= 2 && isPair(cell - 1, cell - 2) ? grid[cell - 1].kind : -1;
      const above = cell >= 2 * COLS && isPair(cell - COLS, cell - 2 * COLS) ? grid[cell - COLS].kind : -1;
      const kinds: number[] = [];
      for (let kind = 0; kind < state.colors; kind += 1)
        if (kind !== left && kind !== above) kinds.push(kind);
      grid.push({ id: nextId, kind: kinds[randomInt(kinds.length, random)], special: 'none' });
      nextId += 1;
    }
    if (findMove({ grid })) break;
  }
  return { ...state, grid, nextId };
}

export function startGems(difficulty: Difficulty, random: Random = Math.random): GemState {
  const { colors, moves, target } = GOALS[difficulty];
  const blank: GemState = {
    rows: ROWS,
    colors,
    grid: [],
    score: 0,
    moves,
    level: 1,
    target,
    hammer: 0,
    hammerReady: false,
    depth: 0,
    nextId: 1,
    over: false,
  };
  return freshBoard(blank, random);
}

/** What two special gems, or a colour bomb and any gem, clear together; none for an ordinary pair. */
function combination(grid: Grid, from: number, to: number): readonly number[] | undefined {
  const pair = [grid[from], grid[to]];
  const bombs = pair.filter(({ special }) => special === 'color');
  if (bombs.length === 2) return [...grid.keys()];
  if (bombs.length === 1) {
    const { kind, special } = pair.find((gem) => gem.special !== 'color')!;
    const cells = cellsOfKind(grid, kind);
    if (special === 'none') return cells;
    const reach = (cell: number) => {
      if (special === 'bomb') return area(cell, 1);
      return cell % 2 === 1 ? columnCells(cell) : rowCells(cell);
    };
    return cells.flatMap((cell) => [cell, ...reach(cell)]);
  }
  if (pair.some(({ special }) => special === 'none')) return undefined;
  const squares = pair.filter(({ special }) => special === 'bomb').length;
  if (squares === 2) return area(to, 2);
  return squares === 1
    ? area(to, 1).flatMap((cell) => [...rowCells(cell), ...columnCells(cell)])
    : [...rowCells(to), ...columnCells(to)];
}

export interface GemTurn {
  state: GemState;
  burst: GemBurst;
}

/** None when the exchange is refused. */
export function swapGems(state: GemState, from: number, to: number): GemTurn | undefined {
  if (state.over || !state.grid[from] || !state.grid[to] || !areNeighbours(from, to)) return undefined;
  const grid = exchanged(state.grid, from, to);
  const together = combination(grid, from, to);
  const burst: GemBurst = together
    ? { cells: new Set([from, to, ...together]), spawns: new Map() }
    : findMatches({ grid }, [to, from]);
  if (burst.cells.size === 0) return undefined;
  return {
    state: { ...state, grid, depth: 1, moves: Math.max(0, state.moves - 1) },
    burst: { ...burst, cells: chained(grid, burst.cells) },
  };
}

/** The hammer takes any one gem, and no move. */
export function smash(state: GemState, cell: number): GemTurn | undefined {
  if (state.over || !state.hammerReady || !state.grid[cell]) return undefined;
  return {
    state: { ...state, hammerReady: false, depth: 1 },
    burst: { cells: chained(state.grid, [cell]), spawns: new Map() },
  };
}

function pointsFor(cells: number, depth: number): number {
  const points = 25 * cells + 20 * Math.max(0, cells - 3);
  return Math.round(points * (1 + Math.max(0, depth - 1) * 0.5));
}

/** Scores and clears a burst; gems fall and new ones follow from above. */
export function settle(state: GemState, burst: GemBurst, random: Random = Math.random): GemState {
  const next = { ...state, score: state.score + pointsFor(burst.cells.size, state.depth) };
  if (!next.hammerReady) {
    next.hammer += burst.cells.size;
    next.hammerReady = next.hammer >= HAMMER_COST;
    if (next.hammerReady) next.hammer -= HAMMER_COST;
  }
  const grid: (Gem | null)[] = state.grid.map((gem, cell) => (burst.cells.has(cell) ? null : gem));
  const created = (gem: Pick<Gem, 'kind' | 'special'>): Gem => {
    next.nextId += 1;
    return { id: next.nextId - 1, ...gem };
  };
  for (const [cell, gem] of burst.spawns) grid[cell] = created(gem);
  const fallen = [...state.grid];
  for (let column = 0; column < COLS; column += 1) {
    const cells = columnCells(column);
    const gems = cells.flatMap((cell) => grid[cell] ?? []);
    const empty = cells.length - gems.length;
    for (const [row, cell] of cells.entries())
      fallen[cell] =
        row < empty ? created({ kind: randomInt(state.colors, random), special: 'none' }) : gems[row - empty];
  }
  return { ...next, grid: fallen };
}

/** The next wave, or the board at rest: new levels, the end of the game, or a new board when no move is left. */
export function cascade(
  state: GemState,
  difficulty: Difficulty,
  random: Random = Math.random,
): { state: GemState; burst?: GemBurst } {
  const matches = findMatches(state, []);
  if (matches.cells.size > 0)
    return {
      state: { ...state, depth: state.depth + 1 },
      burst: { ...matches, cells: chained(state.grid, matches.cells) },
    };
  const { step, per, bonus } = GOALS[difficulty];
  const next = { ...state, depth: 0 };
  while (next.score >= next.target) {
    next.level += 1;
    next.target += step + next.level * per;
    next.moves += bonus;
  }
  if (next.moves <= 0) return { state: { ...next, over: true } };
  if (findMove(next)) return { state: next };
  const fresh = freshBoard(next, random);
  const grid = fresh.grid.map((gem, cell): Gem => {
    const { special } = next.grid[cell];
    return special === 'none' ? gem : { ...gem, special, kind: special === 'color' ? -1 : gem.kind };
  });
  return { state: { ...fresh, grid } };
}
