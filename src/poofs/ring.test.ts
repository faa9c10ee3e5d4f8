/*
 * Checks the squircle's quarter length and the dashes cut from it.
 */
import { expect, test } from 'vitest';
import { quarterLength, ringDashes } from './ring';

test('one dash for each unseen photo, up to eight, spread evenly along the ring', () => {
  expect(quarterLength(0.125)).toBeCloseTo(0.83167, 5);
  expect(ringDashes(1, 46, 0.125)).toBeNull();
  const three = ringDashes(3, 46, 0.125);
  // The perimeter is about 153.03: a third less the gap.
  expect(three?.dash).toBeCloseTo(46.11, 2);
  expect(three?.gap).toBeCloseTo(4.9, 2);
  expect(ringDashes(12, 46, 0.125)).toEqual(ringDashes(8, 46, 0.125));
});
