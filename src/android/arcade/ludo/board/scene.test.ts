/*
 * Checks the board's geometry and what the scene derives from a match: walking, standing apart,
 * touch areas, landing markers and the count of sixes. The expected numbers are in board units,
 * and the functions are called directly, without rendering.
 */
import { expect, test } from 'vitest';
import { createInitialLudoState, type LudoState } from '../rules';
import { chipPoint, SEATS, TRACK } from './geometry';
import { chipsOf, markersOf, sixesOf, stepToward, touchAround } from './scene';

const YARD = [-1, -1, -1, -1];

/**
 * Replaces only the seats that are given; the others keep their starting tokens. A list may be
 * shorter than four, as the cases look at the pieces they name.
 */
function match(tokens: LudoState['tokens'], dice: number, teamMode = false): LudoState {
  const state = createInitialLudoState(SEATS, { teamMode });
  return { ...state, dice, tokens: { ...state.tokens, ...tokens } };
}

test('every seat walks from its entry square to the centre, a neighbouring square at a time', () => {
  expect(new Set(TRACK.map(({ x, y }) => `${x},${y}`)).size).toBe(52);
  expect(SEATS.map((seat) => chipPoint(seat, 0, 0))).toEqual([
    { x: 1.5, y: 6.5 },
    { x: 8.5, y: 1.5 },
    { x: 13.5, y: 8.5 },
    { x: 6.5, y: 13.5 },
  ]);
  for (const seat of SEATS) {
    for (let progress = 0; progress < 56; progress++) {
      const [from, to] = [chipPoint(seat, 1, progress), chipPoint(seat, 1, progress + 1)];
      // Where the track turns a corner the step is diagonal, as from (5.5, 6.5) to (6.5, 5.5),
      // which is about 1.41 long. A skipped square would measure 2 on a straight.
      expect(Math.hypot(from.x - to.x, from.y - to.y)).toBeLessThan(1.5);
    }
  }
});

test('a piece walks, but leaves the yard and returns to it at once', () => {
  expect(stepToward({ 0: [3, -1, 20, 7] }, { 0: [8, 0, -1, 7] })).toEqual({ 0: [4, 0, -1, 7] });
});

test('pieces that share a square stand apart', () => {
  // Seat 1 enters on shared square 13, so its progress 2 is square 15, where seat 0 already
  // stands.
  const [first, second] = chipsOf([0, 1], { 0: [15], 1: [2] });
  expect([second.x - first.x, second.y - first.y]).toEqual([expect.closeTo(-0.16), expect.closeTo(0.14)]);
});

test('a finger between two pieces means the nearer one', () => {
  const movable = chipsOf([0], { 0: [20, 21, 5, 5] });
  const [behind, ahead, ...together] = movable.map((chip) => touchAround(chip, movable));
  // The two stand one unit apart, so each reaches 0.5 towards the other and the areas meet without
  // overlapping.
  expect(behind.left + behind.width).toBeCloseTo(ahead.left);
  expect(together.map(({ width }) => width)).toEqual([1.5, 1.5]);
});

test.each([
  ['safe', 'out of the yard', match({ 0: YARD }, 6)],
  ['home', 'at the end', match({ 0: [53] }, 3)],
  ['capture', 'on a rival', match({ 0: [12], 1: [2] }, 3)],
  ['plain', 'on two of one rival', match({ 0: [12], 1: [2, 2] }, 3)],
  ['safe', 'on a rival on a star', match({ 0: [18], 1: [8] }, 3)],
  ['capture', 'on the seat opposite', match({ 0: [25], 2: [2] }, 3)],
  ['plain', 'on a partner', match({ 0: [25], 2: [2] }, 3, true)],
])('the marker is %s %s', (landing, _where, state) => {
  expect(markersOf(state, 0, [0])[0].landing).toBe(landing);
});

test('once the log has lost its beginning, the sixes are a lower bound', () => {
  const logged = (seq: number) => ({
    ...match({}, 6),
    events: [0, 1].map((seat) => ({ seq: seq + seat, seat, kind: 'roll' as const, dice: 6, text: '' })),
  });
  // Both seats rolled a six, but only seat 0's counts. A first seq of 1 means the log is complete;
  // 2 means an entry is gone.
  expect([sixesOf(logged(1), 0), sixesOf(logged(2), 0)]).toEqual(['1', '≥1']);
});
