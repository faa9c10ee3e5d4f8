/*
 * Samples the closing curve every 16 ms and checks its shape.
 */
import { expect, test } from 'vitest';
import { leftOfPull, PULL_BACK } from './pullRules';

test('a gap that is let go closes as by a spring: at once, hardly too far, and for good', () => {
  // Thirty frames reach 464 ms, well past the duration, so the zeros after the end are checked
  // too.
  const frames = Array.from({ length: 30 }, (_, frame) => leftOfPull(frame * 16));
  expect(frames[0]).toBe(1);
  expect(frames[4]).toBeLessThan(0.3);
  const tooFar = Math.min(...frames);
  expect(tooFar).toBeLessThan(0);
  expect(tooFar).toBeGreaterThan(-0.02);
  // `slice(1)` shifts the index, so `frames[frame]` is the sample before `left`.
  const steps = frames.slice(1).map((left, frame) => Math.abs(left - frames[frame]));
  expect(Math.max(...steps)).toBeLessThan(0.3);
  expect(leftOfPull(PULL_BACK.duration)).toBe(0);
});
