/*
 * Checks the rules of the falling-block game without a screen: dealing, turning, spins, scoring,
 * clearing, holding and speed. Most cases draw the bottom rows of a well as text, put a chosen
 * piece in it and compare the state after one or two operations. The last case plays a long game
 * with a simple automatic player, which tries placements with the same public operations and keeps
 * the one that leaves the tidiest stack.
 */
import { describe, expect, test } from 'vitest';
import { frozen } from '@/android/arcade/testing/matches';
import { type Random, seeded } from '@/core/random';
import {
  COLS,
  cellsOf,
  fall,
  ghostY,
  gravityMs,
  grounded,
  hardDrop,
  hold,
  lock,
  ROWS,
  rotate,
  type StackPiece,
  type StackState,
  shift,
  startStack,
} from './rules';

/**
 * Shared by the tests and advanced by each new bag, so what the long game at the end is dealt
 * depends on the draws made before it.
 */
const random = seeded(9);

/** A game whose well ends with these rows, "#" being filled. */
function well(rows: string[], piece: StackPiece, rest: Partial<StackState> = {}): StackState {
  // Filled cells get kind 7, which keeps them apart from the cells of a long piece, kind 1, when a
  // test compares rows.
  const bottom = rows.flatMap((row) => [...row].map((cell) => (cell === '#' ? 7 : 0)));
  const board = [...Array<number>(COLS * ROWS - bottom.length).fill(0), ...bottom];
  return frozen({ ...startStack(seeded(1)), board, piece, ...rest });
}

/** An upright long piece falls into the open left column of `rows` rows. */
const clear = (rows: number, before: Partial<StackState> = {}) =>
  hardDrop(well(Array(rows).fill('.#########'), { kind: 1, x: -2, y: 16, turn: 1 }, before), random);

test('every seven pieces hold each kind once', () => {
  let state = startStack(seeded(3));
  const kinds: number[] = [];
  for (let i = 0; i < 14; i += 1) {
    kinds.push(state.piece.kind);
    // Emptying the hold and allowing it again makes each call take the next piece from the queue
    // instead of swapping. Nothing is locked, so the well never fills.
    state = hold({ ...state, held: null, canHold: true }, random);
  }
  for (const bag of [kinds.slice(0, 7), kinds.slice(7)])
    expect(bag.toSorted()).toEqual([1, 2, 3, 4, 5, 6, 7]);
});

test('pieces enter in the middle of the top row', () => {
  for (let kind = 1; kind <= 7; kind += 1) {
    // A held kind comes in through the same spawning as a dealt one, so any kind can be asked for.
    // The long piece starts at y -1 because the top row of its box is empty.
    const { piece } = hold({ ...startStack(seeded(1)), held: kind }, random);
    const cells = cellsOf(piece);
    expect(Math.min(...cells.map(([, y]) => y))).toBe(0);
    expect(cells.every(([x]) => x >= 3 && x <= 6)).toBe(true);
  }
});

describe('turning', () => {
  test('walls kick the piece back, a floor lifts it, and the square never turns', () => {
    const upright = { kind: 1, x: -2, y: 5, turn: 1 };
    // The upright piece stands in column 0. Lying down at x -2, -4, -1 or -3 it would cross the
    // left wall, so the fifth kick, two to the right, is the first that fits.
    expect(rotate(well([], upright)).piece).toEqual({ ...upright, x: 0, turn: 2 });
    // An upright long piece in a shaft: only two rows up is there room to lie down.
    const shaft = rotate(well(Array(3).fill('####.#####'), { kind: 1, x: 2, y: 16, turn: 1 }));
    // Lying down fills the third row of the box. At y 16 and 15 that is row 18 or 17, both walled;
    // at y 14 it is row 16, which is open.
    expect(shaft.piece).toEqual({ kind: 1, x: 2, y: 14, turn: 2 });
    const square = well([], { kind: 2, x: 3, y: 5, turn: 0 });
    // `toBe` matters here: `wellAfter` and the loops in `dropWell` recognise a move that did not
    // apply by getting the same object back.
    expect(rotate(square)).toBe(square);
  });

  test('a piece that fits nowhere stays as it is', () => {
    const stuck = well(Array(20).fill('####.#####'), { kind: 1, x: 2, y: 10, turn: 1 });
    expect(rotate(stuck)).toBe(stuck);
    expect(shift(stuck, 1)).toBe(stuck);
  });
});

describe('spins', () => {
  const SLOT = ['...#......', '###...####', '####.#####'];
  const before: StackPiece = { kind: 3, x: 3, y: 17, turn: 1 };

  test('a T turned under an overhang scores as a spin, one that only fell there does not', () => {
    const turned = rotate(well(SLOT, before));
    expect(turned.piece.turn).toBe(2);
    // The turned T fills rows 18 and 19. Three of its four corners are blocked, all but the upper
    // right one, so two rows pay 1200 instead of 300.
    expect(hardDrop(turned, random)).toMatchObject({ score: 1200, lines: 2, backToBack: 1 });
    expect(hardDrop({ ...turned, rotated: false }, random)).toMatchObject({ score: 300, backToBack: 0 });
    // The slot leaves no room to shift, hence the empty board. Going right and back ends in the
    // same place, but the last thing done is no longer a rotation.
    const wandered = shift(shift({ ...turned, board: well([], before).board }, 1), -1);
    expect(wandered.rotated).toBe(false);
  });

  test('a spin without a line pays, ends the combo and keeps the run of difficult clears', () => {
    // The open left column keeps both lower rows from being full, so the spin clears nothing and
    // pays 400 * 3 = 1200.
    const open = ['...#......', '.##...####', '.###.#####'];
    const state = { ...rotate(well(open, before)), chain: 2, backToBack: 1, level: 3 };
    expect(lock(state, random)).toMatchObject({ score: 1200, chain: 0, backToBack: 1 });
  });
});

test('rows, combos, back-to-back clears and the level that counts', () => {
  expect([1, 2, 3, 4].map((rows) => clear(rows).score)).toEqual([100, 300, 500, 800]);
  const first = clear(4);
  // Only the counters are carried over. Passing the whole state would replace the fresh board and
  // piece that `clear` sets up.
  const after = ({ score, chain, backToBack, lines, level }: StackState) => ({
    score,
    chain,
    backToBack,
    lines,
    level,
  });
  // The second four in a row pays 800 * 3 / 2 = 1200, plus 50 for a chain of two.
  expect(clear(4, after(first)).score - first.score).toBe(1200 + 50);
  const single = clear(1, after(first));
  expect(single.backToBack).toBe(0);
  // The single broke the run, so four rows pay a plain 800, but the chain has reached three and
  // adds 2 * 50.
  expect(clear(4, after(single)).score - single.score).toBe(800 + 100);
  expect(clear(2, { lines: 8 })).toMatchObject({ score: 300, lines: 10, level: 2 });
});

test('what lies above full rows comes down with them', () => {
  const { board } = hardDrop(
    well(['..#.......', '.#########', '.#.#######'], { kind: 1, x: -2, y: 10, turn: 1 }),
    random,
  );
  const rows = Array.from({ length: 3 }, (_, i) => board.slice((17 + i) * COLS, (18 + i) * COLS).join(''));
  // Row 18 was full and is gone. Row 19 still has its hole and stays, while the two rows above the
  // gap each come down by one.
  expect(rows).toEqual(['1000000000', '1070000000', '1707777777']);
});

test('drops score by row, and holding works once for each piece', () => {
  const state = well([], { kind: 2, x: 3, y: 0, turn: 0 });
  expect(fall(state).score).toBe(0);
  expect(fall(state, true)).toMatchObject({ score: 1, piece: { y: 1 } });
  expect(ghostY(state)).toBe(18);
  expect(hardDrop(state, random).score).toBe(36);
  const floor = { ...state, piece: { ...state.piece, y: 18 } };
  expect([grounded(floor), ghostY(floor), fall(floor)]).toEqual([true, 18, floor]);

  const held = hold(state, random);
  expect(held).toMatchObject({ held: 2, canHold: false, piece: { kind: state.next[0] } });
  expect(held.next).toHaveLength(3);
  expect(hold(held, random)).toBe(held);
  expect(hold(hardDrop(held, random), random).piece.kind).toBe(2);
});

test('gravity speeds up to a floor', () => {
  expect(gravityMs(5, 'easy')).toBeCloseTo(515.74, 2);
  expect(gravityMs(10, 'hard')).toBeCloseTo(107.6, 1);
  // Level 19 gives about 86 ms; level 20 would give about 76 and is held at 80.
  expect([19, 20].map((level) => gravityMs(level, 'easy') > 80)).toEqual([true, false]);
});

/** Holes are worst, then height and jagged tops. */
function untidiness({ board, over }: StackState): number {
  // A column's height counts from its topmost filled cell, so empty cells beneath it are included
  // and come out as holes below.
  const heights = Array.from({ length: COLS }, (_, x) => {
    const top = Array.from({ length: ROWS }, (_, y) => board[y * COLS + x]).findIndex((cell) => cell !== 0);
    return top < 0 ? 0 : ROWS - top;
  });
  const height = heights.reduce((sum, each) => sum + each, 0);
  const holes = height - board.filter((cell) => cell !== 0).length;
  const steps = heights.slice(1).reduce((sum, each, i) => sum + Math.abs(each - heights[i]), 0);
  // A well of 200 cells cannot cost 10,000 by its shape alone, so a drop that ends the game is
  // chosen only when all others do too.
  return (over ? 10_000 : 0) + 5 * height + 8 * holes + 2 * steps;
}

/** Tries the piece in every column and turn, and drops it where the stack stays tidiest. */
function dropWell(state: StackState, random: Random): StackState {
  const options: StackPiece[] = [];
  let turned = state;
  for (let turn = 0; turn < 4; turn += 1, turned = rotate(turned)) {
    let now = turned;
    // `shift` answers the same object at a wall, which ends the walk.
    while (shift(now, -1) !== now) now = shift(now, -1);
    options.push(now.piece);
    while (shift(now, 1) !== now) {
      now = shift(now, 1);
      options.push(now.piece);
    }
  }
  // The trial drops use their own constant source, so trying a placement takes nothing from
  // `random`. Ties go to the first option.
  const costs = options.map((piece) => untidiness(hardDrop({ ...state, piece }, () => 0)));
  return hardDrop({ ...state, piece: options[costs.indexOf(Math.min(...costs))] }, random);
}

test('a careful player goes on and on, a careless one reaches the top', () => {
  let state = startStack(seeded(5));
  for (let i = 0; i < 200; i += 1) state = dropWell(frozen(state), random);
  expect(state.over).toBe(false);
  // 200 pieces bring 800 cells and the well holds 200, so surviving them already takes 60 rows.
  expect(state.lines).toBeGreaterThan(60);
  expect(state.level).toBe(1 + Math.floor(state.lines / 10));
  for (let i = 0; i < 40; i += 1) state = hardDrop(state, random);
  expect(state.over).toBe(true);
  expect([shift(state, 1), rotate(state), fall(state), hold(state), lock(state)]).toEqual(
    Array(5).fill(state),
  );
});
