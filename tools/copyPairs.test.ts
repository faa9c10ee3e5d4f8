import { expect, test } from 'vitest';
import { gather } from './copyPairs';

test('pairs are gathered with their views; only those that also stand alone can be looked up', () => {
  const { pairs, loosePairs } = gather([
    ['a/One.tsx', "copy('Yes', 'إيه'); pick(['No', 'لا']); copy('Go on', 'كمّل'); join('a', 'b');"],
    ['b/Two.tsx', "copy('Yes', 'إيه'); <Text translate>\n  Go\n  on\n</Text>;"],
  ]);
  expect(pairs).toEqual([
    ['Go on', 'كمّل', 'a/One'],
    ['No', 'لا', 'a/One'],
    ['Yes', 'إيه', 'a/One', 'b/Two'],
  ]);
  expect(loosePairs).toEqual([['Go on', 'كمّل']]);
});
