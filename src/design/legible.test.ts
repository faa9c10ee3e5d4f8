/*
 * Pins the exact colours that `legibleOn` and `fieldFor` arrive at in their steps of a tenth.
 */
import { expect, test } from 'vitest';
import { fieldFor, legibleOn } from './legible';

// The first colour needs five steps towards white and the second needs one. The others come back
// unchanged, in the form they were given.
test.each([
  ['#222f5b', '#1B2142', 'rgba(145, 151, 173, 1.000)'],
  ['#f14430', '#1B2142', 'rgba(242, 87, 69, 1.000)'],
  ['#b39a3c', '#1B2142', '#b39a3c'],
  ['#b39a3c', '#FFFFFF', '#b39a3c'],
])('%s on %s is drawn as %s', (chosen, card, drawn) => {
  expect(legibleOn(card, chosen)).toBe(drawn);
});

test.each([
  ['#FFFFFF', '#E62F17', 'rgba(207, 42, 21, 1.000)'],
  ['#F4F8EB', '#00A35B', 'rgba(0, 130, 73, 1.000)'],
  ['#000000', '#3B4FD8', 'rgba(98, 114, 224, 1.000)'],
])('%s is read on a field of %s that is %s', (ink, ground, field) => {
  expect(fieldFor(ink, ground)).toBe(field);
});
