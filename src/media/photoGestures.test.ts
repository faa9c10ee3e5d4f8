/*
 * Checks the limits of zooming and panning, and how a finger's way is read, without any view.
 */
import { expect, it } from 'vitest';
import { AT_REST, CLOSER, meaningOf, panned, pinched } from './photoGestures';

const WINDOW = { width: 400, height: 800 };

it('pinches between one and four times, without showing what lies beside the photo', () => {
  expect(pinched(AT_REST, 0.5, WINDOW).zoom).toBe(1);
  expect(pinched(CLOSER, 5, WINDOW).zoom).toBe(4);
  // The furthest corner at zoom 4: 400 × 3 / 2 = 600 and 800 × 3 / 2 = 1200. At zoom 2 the limits
  // shrink to 200 and 400.
  const corner = { zoom: 4, x: 600, y: -1200 };
  expect(pinched(corner, 0.5, WINDOW)).toEqual({ zoom: 2, x: 200, y: -400 });
});

it('moves an enlarged photo no further than to its edge', () => {
  expect(panned(CLOSER, -50, 30, WINDOW)).toEqual({ zoom: 2, x: -50, y: 30 });
  expect(panned(CLOSER, 999, -999, WINDOW)).toEqual({ zoom: 2, x: 200, y: -400 });
});

// The last row is too long for a tap and too short for a swipe.
it.each([
  [3, -7, 1, 'tap'],
  [3, -7, 2, 'tap'],
  [20, 120, 1, 'close'],
  [20, -120, 1, 'close'],
  [0, 120, 2, null],
  [-60, 10, 1, 'next'],
  [60, 10, 1, 'previous'],
  [40, 60, 1, null],
])('a finger that went (%d, %d) at zoom %d means %s', (dx, dy, zoom, meaning) => {
  expect(meaningOf(dx, dy, zoom)).toBe(meaning);
});
