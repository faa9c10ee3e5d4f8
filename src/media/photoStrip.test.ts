/*
 * Checks the strip's height, the tolerance between ratios and the page an offset belongs to.
 */
import { expect, it } from 'vitest';
import { isSameRatio, pageAt, stripHeight } from './photoStrip';

// At a width of 300, 300 / 0.25 = 1200 is cut to the limit of 500, and 300 / 20 = 15 is raised to
// 44.
it.each([
  ['a square until a filling photo is known', undefined, true, 300],
  ['three quarters until another is known', undefined, false, 225],
  ['no more than 4:5 of a tall photo that fills', 0.25, true, 375],
  ['the whole of a tall photo up to the limit', 0.25, false, 500],
  ['enough to be touched', 20, false, 44],
])('a strip is as high as %s', (_what, ratio, fill, height) => {
  expect(stripHeight(300, ratio, fill, 500)).toBe(height);
});

it.each([
  ['as measured on a phone at another height', 1080 / 607, 1079 / 607, true],
  ['of another photo', 4 / 3, 1.25, false],
  ['not known yet', 4 / 3, undefined, false],
])('tells a ratio %s', (_what, one, other, same) => {
  expect(isSameRatio(one, other)).toBe(same);
});

// 149 / 300 rounds to 0 and 151 / 300 to 1; 5000 stops at the last page.
it('finds the nearest page, also of a pager that runs from the right', () => {
  expect([0, 149, 151, 5000, -310].map((offset) => pageAt(offset, 300, 3))).toEqual([0, 0, 1, 2, 1]);
});
