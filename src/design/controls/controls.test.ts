/*
 * Pins exact numbers for squircle paths, merged measures and menu placement. All of it is plain
 * calculation, so nothing is rendered.
 */
import { expect, test } from 'vitest';
import { placeMenu } from './menuPlacement';
import { zuiMetrics, zuiMetricsWith } from './metrics';
import { squirclePath } from './squircle';

test('squircles run through the middles of their box', () => {
  expect(squirclePath(44, 44)).toBe(
    'M0 22 C0 5.5 5.5 0 22 0 C38.5 0 44 5.5 44 22 C44 38.5 38.5 44 22 44 C5.5 44 0 38.5 0 22 Z',
  );
  // An odd size shows the rounding to two decimals: a quarter of 21.5 is 5.375, written 5.38.
  expect(squirclePath(43, 43)).toContain('C0 5.38 5.38 0 21.5 0 C37.63 0');
});

test('built-in measures give way to those of the caller', () => {
  expect(zuiMetrics.avatar).toMatchObject({ size: 44, curve: 0.125, initialsScale: 0.4 });
  expect(zuiMetricsWith('avatar', { size: 30 })).toMatchObject({ size: 30, curve: 0.125 });
  expect(zuiMetricsWith('segmented')).toMatchObject({ height: 34, cornerRadius: 9, pressScale: 0.98 });
});

/**
 * One group of three items: placeMenu estimates 44 * 3 + 10 + 12 = 154 points, and a menu opens
 * upward only if that exceeds the room below.
 */
const three = [[1, 2, 3]];

test.each([
  [
    'below an anchor at the left edge, the arrow off the corner',
    { x: 0, y: 20, width: 30, height: 30 },
    { left: 16, width: 300, arrow: 28, upward: false, offset: 64, maxHeight: 704 },
  ],
  [
    'above an anchor near the bottom',
    { x: 150, y: 700, width: 60, height: 30 },
    { left: 30, arrow: 150, upward: true, offset: 114, maxHeight: 654 },
  ],
  [
    'above a tall anchor that begins in the upper half but leaves no room below',
    { x: 150, y: 390, width: 60, height: 300 },
    { upward: true, offset: 424, maxHeight: 344 },
  ],
  [
    'below, even when it runs short, where there is less room above',
    { x: 150, y: 70, width: 60, height: 600 },
    { upward: false, offset: 684, maxHeight: 84 },
  ],
])('a menu opens %s', (_name, anchor, place) => {
  // In the first case the offset is 20 + 30 + 14 = 64, which leaves 800 - 64 - 16 = 720 below and
  // a maxHeight of 704.
  expect(placeMenu(anchor, { width: 360, height: 800 }, three)).toMatchObject(place);
});

test('a narrow window narrows the menu', () => {
  const anchor = { x: 0, y: 0, width: 10, height: 10 };
  // 320 less an edge of 16 on both sides, which is under the cap of 300.
  expect(placeMenu(anchor, { width: 320, height: 800 }, three).width).toBe(288);
});
