/*
 * Checks which friends a filter leaves, by their ids in list order.
 */
import { expect, test } from 'vitest';
import { matchingFriends } from './friendChoice';

const friends = [
  { id: 'ahmad', name: 'ahmad_k', displayName: 'أحمد القحطاني' },
  { id: 'noura', name: 'noura_k', displayName: 'نُورة' },
  { id: 'zoe', name: 'zoe', displayName: 'Zoë Anna' },
];

// Spaces around the filter and letter case do not count, nor do accents and Arabic spelling
// variants: "احمد" finds "أحمد".
test.each([
  ['', 'ahmad noura zoe'],
  [' ANNA ', 'zoe'],
  ['zoe a', 'zoe'],
  ['احمد', 'ahmad'],
  ['نوره', 'noura'],
  ['_k', 'ahmad noura'],
  ['سارة', ''],
])('"%s" finds: %s', (filter, found) => {
  expect(
    matchingFriends(friends, filter)
      .map(({ id }) => id)
      .join(' '),
  ).toBe(found);
});
