/*
 * Checks the geometry of the tour with plain numbers, without drawing anything: first the lit
 * rectangle, then the card placed beside it.
 */
import { expect, test } from 'vitest';
import { cardPlace, spotlightOn } from './spotlight';

const room = { width: 390, height: 844, top: 40, bottom: 24 };
const shell = { x: 0, y: 0 };
const rect = (x: number, y: number, width: number, height: number) => ({ x, y, width, height });

test('lights a target with room around it, inside the safe area', () => {
  expect(spotlightOn(rect(50, 200, 100, 40), shell, room)).toEqual(rect(44, 194, 112, 52));
  // The margin would start the light at -6 and 14; the edge of 4 and the safe top of 40 win, and
  // the width shrinks from 402 to 382.
  expect(spotlightOn(rect(0, 20, 390, 60), shell, room)).toEqual(rect(4, 40, 382, 72));
  expect(spotlightOn(rect(300, 780, 80, 60), shell, room)).toEqual(rect(294, 774, 92, 46));
  expect(spotlightOn(rect(0, 0, 0, 0), shell, room)).toBeUndefined();
  expect(spotlightOn(rect(0, -90, 390, 80), shell, room)).toBeUndefined();
  expect(spotlightOn(rect(0, 900, 390, 80), shell, room)).toBeUndefined();
});

test('the card stands on the side with more room', () => {
  expect(cardPlace(undefined, room)).toMatchObject({ left: 16, width: 358, top: 253.2 });
  expect(cardPlace(rect(4, 100, 382, 100), room)).toMatchObject({ top: 216, maxHeight: 588 });
  // The light ends at 780, below the middle at 422, so the card goes above it: 844 - 700 + 16 =
  // 160 from the bottom.
  expect(cardPlace(rect(4, 700, 382, 80), room)).toMatchObject({ bottom: 160, maxHeight: 628 });
});
