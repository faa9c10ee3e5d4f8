/*
 * Checks where points along the belt lie and how its blocks spread out.
 */
import { expect, test } from 'vitest';
import { beltPoint, spaced } from './belt';

// A path of 330 by 170: 1000 around.
test.each([
  [0, 20, 20],
  [0.1, 120, 20],
  [0.4, 350, 90],
  [0.6, 250, 190],
  [0.9, 20, 120],
  [2.1, 120, 20],
  [-0.1, 20, 120],
])('%d laps along the belt lie at (%d, %d)', (laps, x, y) => {
  expect(beltPoint(laps, 370)).toEqual({ x: expect.closeTo(x), y: expect.closeTo(y) });
});

test('blocks stand evenly around the loop, and slide to close a gap', () => {
  const belt = [1, 2, 3, 4].map((id) => ({ id, color: 0 }));
  const even = spaced(belt, new Map(), 0);
  expect([...even.values()]).toEqual([0, 0.25, 0.5, 0.75]);

  // The second block's place moves from 0.25 to 0.5. After 1/60 second e^(−14/60) ≈ 0.79 of the
  // way is left, which puts it at about 0.5 − 0.25 × 0.79 = 0.30.
  const two = belt.slice(0, 2);
  const sliding = spaced(two, even, 1 / 60).get(2);
  expect(sliding).toBeGreaterThan(0.25);
  expect(sliding).toBeLessThan(0.35);
  expect([...spaced(two, even, 1).values()]).toEqual([0, expect.closeTo(0.5, 4)]);
});
