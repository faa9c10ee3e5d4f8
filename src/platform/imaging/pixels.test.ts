/*
 * Checks both pixel filters on small pictures, with the matrices taken from `colorMatrix`.
 */
import { expect, it } from 'vitest';
import { type ColorLook, colorMatrix } from './colorMatrix';
import { recolor, sharpen } from './pixels';

// Grey, for example, is 0.213 × 200 + 0.715 × 100 + 0.072 × 50 = 117.7, and a gain of 1.5 lifts
// red to 300, which is clamped to 255.
it.each<[ColorLook, number[]]>([
  [{}, [200, 100, 50]],
  [{ saturation: 0 }, [118, 118, 118]],
  [{ gains: [1.5, 1, 0.9] }, [255, 100, 45]],
  [{ contrast: 0.5, lift: 0.05 }, [176, 126, 102]],
])('recolours a pixel for %j', (look, expected) => {
  const pixel = Uint8ClampedArray.of(200, 100, 50, 255);
  recolor(pixel, colorMatrix(look));
  // The precision of -0.5 allows a difference of about 1.6, so rounding does not matter.
  expect([...pixel]).toEqual(expected.map((value) => expect.closeTo(value, -0.5)).concat(255));
});

it('sharpens from the pixels as they were, and repeats the edges', () => {
  const greys = [100, 100, 100, 100, 200, 100];
  const pixels = Uint8ClampedArray.from(greys.flatMap((grey) => [grey, grey, grey, 255]));
  // The 200 lies on the bottom edge and counts itself as its lower neighbour: 200 + 0.1 × (800 -
  // 500) = 230.
  sharpen(pixels, 3, 0.1);
  expect([...pixels]).toEqual([100, 90, 100, 90, 230, 90].flatMap((grey) => [grey, grey, grey, 255]));
});
