/*
 * Checks where the frame stands in narrow and wide windows, upright and on its side.
 */
import { expect, test } from 'vitest';
import { frameIn } from './frameShape';

// The odd width 1441 shows the rounding: (1441 - 420) / 2 is 510.5, which becomes 510.
test.each([
  ['a phone', 390, 844, false, { left: 0, top: 0, width: 390, height: 844 }],
  ['a phone that has no room to turn', 390, 844, true, { left: 0, top: 0, width: 390, height: 844 }],
  ['a phone on its side', 844, 390, true, { left: 0, top: 0, width: 844, height: 390 }],
  ['a laptop', 1441, 900, false, { left: 510, top: 0, width: 420, height: 900 }],
  ['a laptop, in landscape', 1440, 900, true, { left: 270, top: 240, width: 900, height: 420 }],
])('the frame on %s', (_, width, height, landscape, frame) => {
  expect(frameIn({ width, height }, landscape)).toEqual(frame);
});
