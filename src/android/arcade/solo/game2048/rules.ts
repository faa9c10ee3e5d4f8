// Sliding tiles on a 4 by 4 board: equal tiles that meet become one of twice the value.

import { type Random, randomInt } from '@/core/random';
import type { Difficulty } from '../../difficulty';
import type { Direction } from '../directions';

interface Board {
  /** 16 values by rows from the top, 0 for an empty cell. */
  grid: readonly number[];
  /** Who each tile is, so that it can be seen sliding; 0 for an empty cell. */
  ids: readonly number[];
  score: number;
}

export interface Game2048State extends Board {
  /**
   * The id for the next new tile. Undo leaves it alone, so ids aren't handed out twice.
   */
  nextId: number;
  over: boolean;
  /** The last boards before a move, oldest first. */
  past: readonly Board[];
  undosLeft: number;
}

const SIDE = 4;
/**
 * Both the undos of one game and the number of earlier boards kept for them.
 */
const UNDOS = 3;
const FOUR_CHANCE: Record<Difficulty, number> = { easy: 0.05, normal: 0.12, hard: 0.25 };

/** The cells of each line, read from the side that the tiles move towards. */
const LINES = ((): Record<Direction, number[][]> => {
  const rows = [0, 1, 2, 3].map((row) => [0, 1, 2, 3].map((column) => row * SIDE + column));
  // Turns the rows on their side: columns[1] is 1, 5, 9, 13.
  const columns = rows.map((_, column) => rows.map((row) => row[column]));
  const turned = (lines: number[][]) => lines.map((line) => [...line].reverse());
  return { left: rows, right: turned(rows), up: columns, down: turned(columns) };
})();

/**
 * Needs at least one empty cell. After a move that changed the board one is left: a merge frees a
 * cell, and a plain slide needs a gap to begin with.
 */
function randomEmptyCell(grid: readonly number[], random: Random): number {
  const empty = [...grid.keys()].filter((cell) => grid[cell] === 0);
  return empty[randomInt(empty.length, random)];
}

const newTile = (difficulty: Difficulty, random: Random): number =>
  random() < FOUR_CHANCE[difficulty] ? 4 : 2;

export function start2048(difficulty: Difficulty, random: Random = Math.random): Game2048State {
  const grid = Array<number>(SIDE * SIDE).fill(0);
  for (let tiles = difficulty === 'hard' ? 3 : 2; tiles > 0; tiles -= 1) {
    const cell = randomEmptyCell(grid, random);
    grid[cell] = difficulty === 'easy' ? 2 : newTile(difficulty, random);
  }
  // Ids go on from 17, since tileIds numbers the first tiles by cell, from 1 to 16.
  const start = { grid, score: 0, nextId: grid.length + 1, over: false, past: [], undosLeft: UNDOS };
  return { ...start, ids: tileIds(start) };
}

/** Boards without identities get one for each cell. */
export const tileIds = (state: { grid: readonly number[]; ids?: readonly number[] }): readonly number[] =>
  state.ids ?? state.grid.map((value, cell) => (value ? cell + 1 : 0));

/**
 * Looking right and down is enough, as each pair of neighbours is met from its first cell. A
 * single empty cell already means that the game goes on.
 */
const isStuck = (grid: readonly number[]): boolean =>
  grid.every(
    (value, cell) =>
      value !== 0 &&
      (cell % SIDE === SIDE - 1 || value !== grid[cell + 1]) &&
      (cell + SIDE >= grid.length || value !== grid[cell + SIDE]),
  );

export function move2048(
  state: Game2048State,
  direction: Direction,
  difficulty: Difficulty,
  random: Random = Math.random,
): Game2048State {
  if (state.over) return state;
  const before = tileIds(state);
  const grid = Array<number>(SIDE * SIDE).fill(0);
  const ids = [...grid];
  let points = 0;
  for (const line of LINES[direction]) {
    const tiles = line.filter((cell) => state.grid[cell] !== 0);
    let place = 0;
    for (let i = 0; i < tiles.length; i += 1) {
      const value = state.grid[tiles[i]];
      const to = line[place];
      place += 1;
      ids[to] = before[tiles[i]];
      grid[to] = value;
      // A tile merges at most once in a move: 2 2 2 2 becomes 4 4 for 8 points, and 4 2 2 becomes
      // 4 4. The merged tile keeps the id of the one in front. After the last tile the lookup
      // gives undefined, which equals no value.
      if (value !== state.grid[tiles[i + 1]]) continue;
      grid[to] = 2 * value;
      points += 2 * value;
      i += 1;
    }
  }
  // Nothing slid or merged, so the same object comes back: no new tile, no entry in past, no id
  // used.
  if (grid.every((value, cell) => value === state.grid[cell])) return state;
  const cell = randomEmptyCell(grid, random);
  grid[cell] = newTile(difficulty, random);
  ids[cell] = state.nextId;
  return {
    grid,
    ids,
    score: state.score + points,
    nextId: state.nextId + 1,
    over: isStuck(grid),
    past: [...state.past, { grid: state.grid, ids: before, score: state.score }].slice(-UNDOS),
    undosLeft: state.undosLeft,
  };
}

/**
 * Takes grid, ids and score back from the last board. A finished game can't be undone.
 */
export function undo2048(state: Game2048State): Game2048State {
  const last = state.past.at(-1);
  if (state.over || !last || state.undosLeft === 0) return state;
  return { ...state, ...last, past: state.past.slice(0, -1), undosLeft: state.undosLeft - 1 };
}
