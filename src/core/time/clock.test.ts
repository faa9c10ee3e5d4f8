/*
 * Checks that seconds are rounded before minutes are split off: 59.5 becomes 1:00.
 */
import { expect, test } from 'vitest';
import { clock } from './clock';

test.each([
  [0, '0:00'],
  [59.499, '0:59'],
  [59.5, '1:00'],
  [61, '1:01'],
  [3600, '60:00'],
])('%d seconds are written %s', (seconds, text) => {
  expect(clock(seconds)).toBe(text);
});
