/*
 * Checks the two time curves at chosen moments: the hopper's course there and back, and the rope's
 * drop, sway and climb.
 */
import { expect, test } from 'vitest';
import { hopperPose, ropePose } from './poseCurves';

test('hops three times, rests and comes back', () => {
  expect(hopperPose(0, 100)).toEqual({ x: 0, y: 0, sx: 1, sy: 1, tilt: 0 });
  expect(hopperPose(0.08, 100)).toMatchObject({ x: 0, y: 0, sx: 1.1, sy: 0.86 });
  const top = hopperPose(1.19, 100);
  expect(top.x).toBeCloseTo(50);
  expect(top.y).toBeCloseTo(-28);
  expect(hopperPose(2.4, 100)).toMatchObject({ x: 100, y: 0 });
  expect(hopperPose(3.2, 100)).toMatchObject({ x: 100, y: 0 });
  // One leg lasts 3.3 s, three hops of 0.8 s and a rest of 0.9 s, so this is the middle of the
  // second hop on the way back.
  expect(hopperPose(3.3 + 1.19, 100).x).toBeCloseTo(50);
  expect(hopperPose(6.5, 100).x).toBeCloseTo(0);
  // It leans into its flight, whichever way it goes.
  expect(hopperPose(0.25, 100).tilt).toBeGreaterThan(5);
  expect(hopperPose(3.55, 100).tilt).toBeLessThan(-5);
});

test('drops in on a rope, hangs, and climbs back in four pulls', () => {
  // Pairs of seconds and length. A pull takes 0.6 s and lifts by 49, a quarter of the way from 152
  // to -44; 12.1 s falls in the second cycle of 11 s.
  const lengths = [
    [0, -44],
    [1.1, 152],
    [6.6, 103],
    [7.2, 54],
    [7.8, 5],
    [8.4, -44],
    [10.9, -44],
    [12.1, 152],
  ];
  for (const [t, length] of lengths) expect(ropePose(t).length, `${t} s`).toBeCloseTo(length);
  expect(ropePose(0.7).length).toBeGreaterThan(162);
  expect(Math.abs(ropePose(3).angle)).toBeGreaterThan(3);
});
