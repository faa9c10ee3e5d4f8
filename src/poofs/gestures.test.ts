/*
 * Checks the arithmetic behind the touches with plain numbers and no rendered view: what a
 * movement in the viewer leads to, how pinches and drags are measured, and how overlays follow a
 * window of another shape. Several cases stand on both sides of a limit, so a limit that is moved
 * shows up here.
 */
import { expect, it } from 'vitest';
import { levelOf, pinchedZoom } from './camera/cameraRules';
import {
  draggedTo,
  isInBin,
  NO_OVERLAYS,
  PLACE,
  pinchedScale,
  placed,
  placementOf,
  refitted,
  without,
  withPlace,
} from './overlays/overlays';
import { exitOf } from './viewer/viewing';

const DOWN = { x: 0, y: 0, time: 0 };

// The same 20 sideways count in 150 ms and no longer in 200, while 120 downwards close even after
// 500 ms, unless the finger also strays 100 to the side.
it.each([
  [20, 0, 150, 'next'],
  [20, 0, 200, null],
  [80, 120, 500, 'close'],
  [100, 120, 500, null],
  [0, -120, 100, null],
])('a touch in the viewer that moves by %i, %i in %i ms leads to %s', (x, y, time, exit) => {
  expect(exitOf(DOWN, { x, y, time })).toBe(exit);
});

it('pinches within bounds', () => {
  // Zoom ends at 0 and 1. A scale ends at 0.5 and 2.6, so three times the spread gives 2.6 and not
  // 3.
  expect([400, 50, 9000].map((spread) => pinchedZoom({ spread: 100, zoom: 0 }, spread))).toEqual([0.5, 0, 1]);
  expect([150, 300, 10].map((spread) => pinchedScale({ spread: 100, scale: 1 }, spread))).toEqual([
    1.5, 2.6, 0.5,
  ]);
});

// -20 + 26 leaves 6, which snaps to 0, while 9 stays 9.
it('snaps to a centre line, and finds the bin', () => {
  expect(draggedTo({ x: -20, y: 0 }, DOWN, { x: 26, y: 9 })).toEqual({ x: 0, y: 9 });
  const binned = (x: number) => isInBin({ x, y: 746 }, { width: 400, height: 800 }, 28);
  expect([binned(250), binned(260)]).toEqual([true, false]);
});

it('puts the next place where the first one stood, not where that was thrown away', () => {
  const thrown = without(placed(NO_OVERLAYS, PLACE, { y: 350 }), PLACE);
  const next = withPlace(thrown, { name: 'Home', coordinates: null });
  expect(placementOf(next, PLACE)).toEqual(NO_OVERLAYS.pill);
});

it('keeps a drawing on its photo in a window of another shape', () => {
  const strokes = [{ color: '#000000', path: 'M 100 200 l 0.01 0 L 300 600' }];
  const [from, to] = [
    { width: 400, height: 800 },
    { width: 600, height: 400 },
  ];
  // Upright the photo is cut at its sides, and lying at its top and bottom.
  const moved = refitted({ ...NO_OVERLAYS, strokes }, { width: 800, height: 800 }, from, to);
  // The photo's scale falls from 1 to 0.75 around the centre: x 100 lies 100 left of 200, so it
  // comes to 300 - 75 = 225.
  expect(moved.strokes[0].path).toBe('M 225 50 l 0.01 0 L 375 350');
  expect(moved.pill).toEqual({ x: 0, y: 105, scale: 1 });
});

// 87 degrees count from the sideways hold, hence -3.
it('shows the level only near an upright or a sideways hold', () => {
  const turned = (degrees: number, z = 0) =>
    levelOf({ x: Math.sin((degrees * Math.PI) / 180), y: -Math.cos((degrees * Math.PI) / 180), z });
  expect([turned(5), turned(87), turned(45), turned(5, 9)]).toEqual([
    expect.closeTo(5),
    expect.closeTo(-3),
    null,
    null,
  ]);
});
