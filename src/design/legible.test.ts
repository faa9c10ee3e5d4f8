import { expect, test } from 'vitest';
import { legibleOn } from './legible';

test.each([
  ['#222f5b', '#1B2142', 'rgba(145, 151, 173, 1.000)'],
  ['#f14430', '#1B2142', 'rgba(242, 87, 69, 1.000)'],
  ['#b39a3c', '#1B2142', '#b39a3c'],
  ['#b39a3c', '#FFFFFF', '#b39a3c'],
])('%s on %s is drawn as %s', (chosen, card, drawn) => {
  expect(legibleOn(card, chosen)).toBe(drawn);
});
