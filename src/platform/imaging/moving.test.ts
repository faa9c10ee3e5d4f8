/*
 * Checks that transparency alone does not make a WebP picture count as moving.
 */
import sharp from 'sharp';
import { expect, it } from 'vitest';
import { isMovingWebp } from './moving';

const SEE_THROUGH = { width: 2, height: 4, channels: 4 as const };

it.each([
  [true, { ...SEE_THROUGH, pageHeight: 2 }],
  [false, SEE_THROUGH],
])('tells a WebP picture that moves (%s) from one that is see-through', async (moves, raw) => {
  // 2 × 4 pixels of 4 bytes; every alpha stays below 255.
  const pixels = Uint8Array.from({ length: 32 }, (_, at) => at * 8);
  expect(isMovingWebp(await sharp(pixels, { raw }).webp().toBuffer())).toBe(moves);
});
