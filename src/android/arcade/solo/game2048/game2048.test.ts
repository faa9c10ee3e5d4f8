/*
 * Tests the 2048 rules as pure functions: sliding and merging, the end of the game, undo and the
 * starting tiles. Boards are written out by hand, and the random source is a constant or seeded,
 * so the place and value of new tiles are known or repeatable. Several tests compare with `toBe`,
 * because a call that changes nothing has to return the same object; the board's undo button
 * relies on that.
 */
import { describe, expect, test } from 'vitest';
import { seeded } from '@/core/random';
import type { Difficulty } from '../../difficulty';
import { frozen } from '../../testing/matches';
import type { Direction } from '../directions';
import { type Game2048State, move2048, start2048, undo2048 } from './rules';

/**
 * Each tile's id is its cell plus one, so an id found after a move tells where that tile came
 * from.
 */
const game = (grid: number[]): Game2048State =>
  frozen({
    ...start2048('normal', seeded(1)),
    grid,
    ids: grid.map((value, cell) => (value ? cell + 1 : 0)),
  });

/**
 * Only the top row is filled, so with `last` the new tile lands in the bottom row, away from the
 * cells under test.
 */
const row = (...values: number[]) => [...values, ...Array(16 - values.length).fill(0)];
/** New tiles appear in the last empty cell, and are twos. */
const last = () => 0.999;

describe('tiles slide and merge', () => {
  test.each<[string, number[], Direction, number[], number]>([
    ['pairs merge once each', [2, 2, 2, 2], 'left', [4, 4, 0, 0], 8],
    ['a merged tile does not merge again', [2, 2, 4, 0], 'left', [4, 4, 0, 0], 4],
    ['the pair nearest the wall merges first', [0, 4, 4, 4], 'right', [0, 0, 4, 8], 8],
    ['gaps close', [2, 0, 0, 2], 'right', [0, 0, 0, 4], 4],
  ])('%s', (_, before, direction, after, points) => {
    const next = move2048(game(row(...before)), direction, 'normal', last);
    expect(next.grid.slice(0, 4)).toEqual(after);
    expect(next.score).toBe(points);
  });

  test('up and down work on columns, and a merged tile is the one that was nearer the wall', () => {
    const grid = [2, 0, 0, 0, 2, 0, 0, 0, 8, 0, 0, 0, 0, 0, 0, 0];
    const up = move2048(game(grid), 'up', 'normal', last);
    // The merged 4 keeps id 1, from cell 0 at the top. Going down, the lower 2 is nearer the wall,
    // so the 4 keeps id 5, from cell 4.
    expect([up.grid[0], up.grid[4], up.ids[0], up.ids[4]]).toEqual([4, 8, 1, 9]);
    const down = move2048(game(grid), 'down', 'normal', () => 0);
    expect([down.grid[12], down.grid[8], down.ids[12], down.ids[8]]).toEqual([8, 4, 9, 5]);
  });
});

test('a swipe that moves nothing changes nothing', () => {
  const state = game(row(2, 4));
  expect(move2048(state, 'left', 'normal')).toBe(state);
});

test('the game is over with the tile that fills the board without two equal neighbours', () => {
  // Sliding right leaves cell 0 as the only gap, between a 2 beside it and an 8 below. A new two
  // can still merge with its neighbour; the four that a random value of 0 brings matches neither
  // and ends the game.
  const almost = game([2, 4, 8, 0, 8, 16, 32, 64, 4, 8, 16, 32, 2, 4, 8, 16]);
  expect(move2048(almost, 'right', 'normal', last)).toMatchObject({ over: false });
  const over = move2048(almost, 'right', 'normal', () => 0);
  expect(over).toMatchObject({ over: true });
  expect(undo2048(over)).toBe(over);
  expect(move2048(over, 'up', 'normal')).toBe(over);
});

test('the last three moves can be taken back, three times in all', () => {
  const random = seeded(8);
  const directions: Direction[] = ['left', 'up', 'right', 'down'];
  let state = start2048('normal', random);
  const boards = [state];
  for (let i = 0; boards.length < 7; i += 1) {
    const next = move2048(state, directions[i % 4], 'normal', random);
    // A direction that moves nothing returns the same state and is not recorded, so `boards` holds
    // the start and six real moves.
    if (next !== state) boards.push(next);
    state = next;
  }
  for (const before of [boards[5], boards[4], boards[3]]) {
    state = undo2048(state);
    expect(state).toMatchObject({ grid: before.grid, ids: before.ids, score: before.score });
  }
  // Three earlier moves remain, yet no undo is left.
  expect(state.undosLeft).toBe(0);
  expect(undo2048(state)).toBe(state);
});

test.each<[Difficulty, number, number]>([
  ['easy', 2, 0],
  ['normal', 2, 0.12],
  ['hard', 3, 0.25],
])('%s starts with %i tiles, some of them fours', (difficulty, tiles, fours) => {
  const random = seeded(2);
  const starts = [...Array(2000).keys()].flatMap(() =>
    start2048(difficulty, random).grid.filter((value) => value > 0),
  );
  // The exact count also shows that starting tiles never share a cell.
  expect(starts).toHaveLength(2000 * tiles);
  // One digit of precision allows a difference below 0.05, enough to tell 0, 0.12 and 0.25 apart.
  expect(starts.filter((value) => value === 4).length / starts.length).toBeCloseTo(fours, 1);
});
