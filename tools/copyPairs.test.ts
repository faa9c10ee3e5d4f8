/*
 * Feeds small sources to gather() as path and code, and checks the pairs, their order and the
 * faults it throws.
 */
import { expect, test } from 'vitest';
import { gather } from './copyPairs';

test('pairs are gathered with their views; only those that also stand alone can be looked up', () => {
  // join('a', 'b') has no Arabic and so gives no pair. The text in Two.tsx is folded from three
  // lines into "Go on", which makes that pair loose.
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

test('a sentence is one text for each of its forms, and names its values', () => {
  const { pairs } = gather([
    [
      'a.ts',
      "copy(n === 1 ? '{n} win' : '{n} wins', '{n} فوز', { n }); pick(['To {name}', 'إلى {name}', values]);",
    ],
  ]);
  expect(pairs.map(([english]) => english)).toEqual(['To {name}', '{n} win', '{n} wins']);
  // Two English forms meet four Arabic ones, so both get the last Arabic form.
  const code =
    "copy(n === 1 ? '{n} day' : '{n} days', counted(n, 'يوم', 'يومين', '{n} أيام', '{n} يوم'), { n });";
  expect(gather([['a.ts', code]]).pairs).toEqual([
    ['{n} day', '{n} يوم', 'a'],
    ['{n} days', '{n} يوم', 'a'],
  ]);
  const refused = (code: string) => () => gather([['a.ts', `\n${code}`]]);
  // biome-ignore lint/suspicious/noTemplateCurlyInString: it is what the tool refuses
  expect(refused('copy(`To ${name}`, `إلى ${name}`)')).toThrow(/^src\/a.ts:2: this text has values in/);
  expect(refused("copy('To {name}', 'إلى {nme}', { name })")).toThrow(
    'src/a.ts:2: this text lacks its value "nme".',
  );
});
