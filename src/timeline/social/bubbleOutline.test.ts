/*
 * Pins down the outline geometry by exact numbers and path strings: the whole bubble, the limits
 * of the pointer, the sharing of short edges, and the pointer drawn alone.
 */
import { expect, test } from 'vitest';
import { TAIL_REACH } from '../geometry';
import { type BubbleSpec, geometry, pointerPaths, roundedPath } from './bubbleOutline';

/**
 * At 90 degrees the pointer's half base equals its reach, about 8.978. With a radius of 3 that
 * gives the lower limit 11.978, and 60 - 11.978 the upper one, 48.022.
 */
const bubble = (more: Partial<BubbleSpec> = {}): BubbleSpec => ({
  w: 200,
  h: 60,
  lead: true,
  off: 22,
  d: TAIL_REACH,
  r: 3,
  ang: 90,
  tip: 3,
  base: 2,
  ...more,
});

const square = (side: number) =>
  [
    [0, 0],
    [side, 0],
    [side, side],
    [0, side],
  ].map(([x, y]) => ({ x, y, r: 3 }));

test('a bubble with its pointer is one outline', () => {
  const outline = geometry(bubble());
  expect(outline).toMatchObject({ off: 22, W: 200 + TAIL_REACH, H: 60 });
  expect(outline.lo).toBeCloseTo(11.978, 3);
  expect(outline.hi).toBeCloseTo(48.022, 3);
  expect(roundedPath(outline.pts)).toBe(
    'M8.98 12.19 L8.98 3 A3 3 0 0 1 11.98 0 L205.98 0 A3 3 0 0 1 208.98 3 L208.98 57 A3 3 0 0 1 205.98 60 ' +
      'L11.98 60 A3 3 0 0 1 8.98 57 L8.98 31.81 A2 2 0 0 0 8.39 30.39 L2.12 24.12 A3 3 0 0 1 2.12 19.88 ' +
      'L8.39 13.61 A2 2 0 0 0 8.98 12.19 Z',
  );
});

test('the pointer stays between the corners, and turns into a spike where there is no room', () => {
  expect(geometry(bubble({ off: 0 })).off).toBeCloseTo(11.978, 3);
  expect(geometry(bubble({ off: 99 })).off).toBeCloseTo(48.022, 3);
  expect(geometry(bubble({ h: 20, off: 50 }))).toMatchObject({ off: 10, lo: 10, hi: 10 });
  // Half the edge is less than the radius, so the base shrinks to 0 and its three points share one
  // height. The corners then have no angle to round, which must not yield NaN.
  const spike = geometry(bubble({ h: 4 }));
  expect(spike.off).toBe(3);
  expect(roundedPath(spike.pts)).not.toContain('NaN');
});

test('corners share an edge that is too short for both', () => {
  expect(roundedPath(square(10))).toBe(
    'M0 7 L0 3 A3 3 0 0 1 3 0 L7 0 A3 3 0 0 1 10 3 L10 7 A3 3 0 0 1 7 10 L3 10 A3 3 0 0 1 0 7 Z',
  );
  // Edges are settled in turn, so the result is uneven: the first cuts 3 and 3 to 2 and 2, the
  // next cuts 2 and 3 to 1.6 and 2.4, and so on round to the start.
  expect(roundedPath(square(4))).toBe(
    'M0 1.89 L0 1.89 A1.89 1.89 0 0 1 1.89 0 L2.4 0 A1.6 1.6 0 0 1 4 1.6 L4 2.22 A1.78 1.78 0 0 1 2.22 4 ' +
      'L2.11 4 A2.11 2.11 0 0 1 0 1.89 Z',
  );
});

test('the pointer drawn alone is the part that sticks out of the whole outline', () => {
  for (const lead of [true, false]) {
    const whole = roundedPath(geometry(bubble({ lead, w: 60 })).pts);
    const { edge, shape } = pointerPaths(bubble({ lead, w: 60 }));
    // The lone pointer opens with M where the whole outline has L, so the first letter is dropped
    // before comparing.
    expect(whole).toContain(edge.slice(1));
    expect(shape.startsWith(edge)).toBe(true);
  }
});
