/*
 * Checks the rules of the block game through their exported functions, with seeded or fixed random
 * numbers wherever a tray is drawn. The first tests make single moves on hand-built grids, with
 * simple rectangles as pieces. The last one plays whole stages with a greedy player: clearsStage
 * tries every placement, worthOf rates the outcomes, and the best is played until the stage is won
 * or the game is over.
 */
import { describe, expect, test } from 'vitest';
import { seeded } from '@/core/random';
import { DIFFICULTIES, type Difficulty } from '../../difficulty';
import { frozen } from '../../testing/matches';
import type { BlockPiece } from './pieces';
import {
  activeSlot,
  type BlocksState,
  dragPlace,
  fits,
  place,
  reroll,
  SIZE,
  stageTarget,
  startBlocks,
} from './rules';

/**
 * A filled rectangle, its cells listed row by row: piece(2, 1) has [0, 0] and [1, 0].
 */
const piece = (width: number, height: number): BlockPiece => ({
  cells: [...Array(width * height).keys()].map((i) => [i % width, Math.floor(i / width)]),
  width,
  height,
  color: 1,
  placed: false,
});

/** A grid with the marked cells filled. */
const gridOf = (...rows: string[]) =>
  [...rows.join('').padEnd(SIZE * SIZE, '.')].map((mark) => (mark === '.' ? 0 : 6));

/**
 * The change is spread last, so a test can replace the three single blocks or any other field.
 */
const game = (change: Partial<BlocksState>): BlocksState =>
  frozen({ ...startBlocks('normal', seeded(1)), tray: [piece(1, 1), piece(1, 1), piece(1, 1)], ...change });

const FULL_BUT_ONE = '.#######';

describe('scores', () => {
  // Row 0 and column 0 lack only the cell they share, so one block completes both.
  const corner = gridOf(FULL_BUT_ONE, ...Array(7).fill('#.......'));

  // One point for the block, then 10 × lines × (lines + 1) × the new combo: 20 for one line, 60
  // for two lines, and 60 for one line when the combo rises from 2 to 3. Emptying the grid adds
  // 500, so the other cases keep a filled cell outside the cleared lines.
  test.each([
    ['one line, and the whole grid', { grid: gridOf(FULL_BUT_ONE) }, 1 + 20 + 500],
    ['one line', { grid: gridOf(FULL_BUT_ONE, '#') }, 1 + 20],
    ['a third line in a row', { grid: gridOf(FULL_BUT_ONE, '#'), combo: 2 }, 1 + 60],
    ['a row and a column at once', { grid: corner.with(63, 6) }, 1 + 60],
  ])('%s', (_, change, score) => {
    expect(place(game(change), 0, 0, 0, 'normal').score).toBe(score);
  });

  // quiet goes 1, 2, 3 and the combo drops to 0 at 3. The third placement also empties the tray,
  // hence the seed for the new one.
  test('a combo ends with the third placement in a row that clears nothing', () => {
    let state = game({ combo: 2, grid: gridOf() });
    const combos = [0, 1, 2].map((slot) => {
      state = place(state, slot, slot, 0, 'normal', seeded(1));
      return state.combo;
    });
    expect(combos).toEqual([2, 2, 0]);
  });

  test('the last line of a stage brings the next one, with a new reroll and the combo kept', () => {
    // Level 1 needs four lines, so this one ends it and adds 250 + 1 × 60 = 310.
    const state = game({ grid: gridOf(FULL_BUT_ONE, '#'), stageLines: 3, rerolls: 0 });
    expect(place(state, 0, 0, 0, 'normal')).toMatchObject({
      score: 1 + 20 + 310,
      level: 2,
      stageLines: 0,
      rerolls: 1,
      combo: 1,
      grid: startBlocks('normal', seeded(1), 2).grid,
    });
  });
});

test('pieces neither overlap nor hang over the edge, and a refused placement changes nothing', () => {
  const state = game({
    grid: gridOf('#'),
    tray: [piece(2, 2), { ...piece(1, 1), placed: true }, piece(1, 1)],
  });
  // In order: on a filled cell, over the right edge, over the bottom, left of the grid, a piece
  // already placed, and a slot that does not exist.
  const refused = [
    [0, 0, 0],
    [0, 7, 3],
    [0, 3, 7],
    [0, -1, 3],
    [1, 3, 3],
    [3, 3, 3],
  ];
  for (const [slot, column, row] of refused) expect(place(state, slot, column, row, 'easy')).toBe(state);
  // The last place for a 2 by 2 piece, as it reaches column 7 and row 7.
  expect(fits(state.grid, state.tray[0], 6, 6)).toBe(true);
});

test('a reroll replaces the whole tray, once per stage', () => {
  const start = game({
    tray: [piece(1, 1), { ...piece(1, 1), placed: true }, { ...piece(1, 1), placed: true }],
  });
  // This uses up the only reroll, so the next call returns the very same state.
  const next = reroll(start, 'normal', seeded(4));
  expect(next.tray.map(({ placed }) => placed)).toEqual([false, false, false]);
  expect(reroll(next, 'normal')).toBe(next);
});

test('below hard a new tray always has a piece that fits; on hard it can end the game', () => {
  // Only single blocks fit, one at a time.
  const grid = [...Array(64).keys()].map((cell) => ((cell + Math.floor(cell / 8)) % 2 ? 6 : 0));
  // The grid is a chessboard, so every shape but the single block is blocked. On hard that block
  // has weight 3 of 179, and about 95% of trays lack it; below hard, drawTray swaps one in.
  const overs = (difficulty: Difficulty) =>
    [...Array(40).keys()].filter((seed) => reroll(game({ grid }), difficulty, seeded(seed)).over).length;
  expect(overs('easy')).toBe(0);
  expect(overs('normal')).toBe(0);
  expect(overs('hard')).toBeGreaterThan(20);
});

test('the fifth stage has its own layout, colours and target', () => {
  const { grid } = startBlocks('normal', seeded(1), 5);
  // At level 5 the layout's 1 becomes colour 1 + 5 % 5 = 1 and its 2 becomes 1 + 7 % 5 = 3.
  expect(grid.slice(0, 16).join('')).toBe('0001300000100300');
  expect([1, 2, 5, 7, 12].map(stageTarget)).toEqual([4, 5, 8, 10, 10]);
});

test('a dragged piece floats above the finger and aims at the nearest place', () => {
  // left is 150 - 40 and top is 300 - 40 - 40. From the grid's corner that is 100 / 40 = 2.5,
  // rounded to column 3, and 120 / 40 = row 3.
  expect(dragPlace(piece(2, 1), { x: 150, y: 300 }, { x: 10, y: 100 }, 40)).toEqual({
    left: 110,
    top: 220,
    column: 3,
    row: 3,
  });
  const tray = [{ ...piece(1, 1), placed: true }, piece(1, 1), piece(1, 1)];
  expect([0, 1, 2].map((chosen) => activeSlot(tray, chosen))).toEqual([1, 1, 2]);
});

/**
 * Outside counts as filled, so blocks against the right or bottom edge make no border there.
 */
const isFilled = ({ grid }: BlocksState, column: number, row: number): boolean =>
  column < 0 || column >= SIZE || row < 0 || row >= SIZE || grid[row * SIZE + column] !== 0;

/** Few filled cells, and few borders between filled and empty ones. */
function worthOf(state: BlocksState): number {
  // The other terms take off at most 64 + 128 = 192, so reaching the next level beats any tidier
  // grid.
  let worth = 1000 * state.level;
  for (let cell = 0; cell < SIZE * SIZE; cell += 1) {
    const [column, row] = [cell % SIZE, Math.floor(cell / SIZE)];
    const filled = isFilled(state, column, row);
    if (filled) worth -= 1;
    // Looking only right and down counts each border between two cells once.
    if (filled !== isFilled(state, column + 1, row)) worth -= 1;
    if (filled !== isFilled(state, column, row + 1)) worth -= 1;
  }
  return worth;
}

/** Plays the placement that looks best, without thinking ahead. */
function clearsStage(level: number, difficulty: Difficulty, seed: number): boolean {
  const random = seeded(seed);
  let state = startBlocks(difficulty, random, level);
  while (state.level === level && !state.over) {
    let best = { worth: -Infinity, slot: 0, column: 0, row: 0 };
    for (const slot of state.tray.keys())
      for (let cell = 0; cell < SIZE * SIZE; cell += 1) {
        const [column, row] = [cell % SIZE, Math.floor(cell / SIZE)];
        // A fixed source keeps the trials from using up the seeded one, so the real draws depend
        // only on the moves played.
        const next = place(state, slot, column, row, difficulty, () => 0.5);
        // A refused placement returns the same object and must not win. While the game is not
        // over, at least one placement is accepted, so best is always a real move.
        const worth = next === state ? -Infinity : worthOf(next);
        if (worth > best.worth) best = { worth, slot, column, row };
      }
    state = place(state, best.slot, best.column, best.row, difficulty, random);
  }
  return state.level > level;
}

test.each(DIFFICULTIES)('a simple player wins every campaign level on %s within ten games', (difficulty) => {
  // Keeps each i whose level i + 1 is lost with all ten seeds; some stops at the first win.
  const lost = [...Array(10).keys()].filter(
    (i) => ![...Array(10).keys()].some((seed) => clearsStage(i + 1, difficulty, seed)),
  );
  expect(lost).toEqual([]);
});
