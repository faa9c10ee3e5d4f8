/*
 * Checks the phase arithmetic around a new moon, before and after it, and the rule for black
 * figures.
 */
import { expect, test } from 'vitest';
import { isBlackSheep, moonIndex } from './moon';

const DAY = 86_400_000;
const NEW_MOON = 947_182_440_000;

// A phase lasts 29.530588 / 8 = 3.691 days, centred on its moment, so the new moon gives way after
// 1.8457 days. Negative ages must wrap to 7, not go below 0.
test('tells the phase of the moon on both sides of a known new moon', () => {
  const phases = [
    [0, 0],
    [1.845, 0],
    [1.846, 1],
    [14.7, 4],
    [-1, 0],
    [-1.9, 7],
    [-29.530588 * 40 - 1.9, 7],
  ];
  for (const [days, phase] of phases) expect(moonIndex(NEW_MOON + days * DAY), `${days} days`).toBe(phase);
  expect(moonIndex(Date.UTC(2024, 0, 25, 12))).toBe(4);
  expect(moonIndex(Date.UTC(2024, 0, 11, 12))).toBe(0);
});

test('makes every sixth figure black unless the flock brings its colours', () => {
  const black = (colours?: boolean[]) =>
    [-1, 0, 1, 4, 5, 6, 11].filter((index) => isBlackSheep(index, colours));
  expect(black()).toEqual([5, 11]);
  expect(black([true])).toEqual([0]);
});
