/*
 * Checks fanOf where cards fit, where they overlap and at zero: 13 cards in 428 step (428-50)/12 =
 * 31.5.
 */
import { expect, test } from 'vitest';
import { fanOf } from './faces';

test('a fan is centred, and overlaps only as far as it must', () => {
  expect(fanOf(0, 400, 50)).toEqual([]);
  expect(fanOf(1, 400, 50)).toEqual([175]);
  expect(fanOf(5, 396, 54)).toEqual([55, 113, 171, 229, 287]);
  const full = fanOf(13, 428, 50);
  expect([full[0], full[1], full[12]]).toEqual([0, 31.5, 378]);
});
