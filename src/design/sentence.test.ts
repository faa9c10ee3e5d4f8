/*
 * Checks that one pair of texts words itself properly in both languages, whatever the direction of
 * its values. The table calls `sentence` directly; the last test goes through the reader's locale
 * and the publication store, both of which are state shared by the module.
 */
import { beforeEach, describe, expect, it, test } from 'vitest';
import { keyFor } from './catalog/copyKey';
import { DEFAULT_REMOTE_CONFIG } from './publication/schema';
import { applyPublication } from './publication/store';
import { inReadersLanguage, reader } from './readersLanguage';
import { holdsRightToLeft } from './scripts';
import { counted, type Pair, sentence, type Values, withoutMarks } from './sentence';

/** Shows the marks around a value as brackets. */
const visible = (text: string) => text.replaceAll('\u2068', '[').replaceAll('\u2069', ']');

/**
 * `as const` keeps this a tuple of exactly two, so that `[...TURN, { name }]` is a `Pair` with its
 * values in third place.
 */
const TURN = ["{name}'s turn", 'الدور على {name}'] as const;
const WON: Pair = ['{name} won {prize}', '{name} فاز بـ {prize}'];
const SCORE: Pair = ['Score of {name}: {points}', 'نقاط {name}: {points}'];

// In Arabic a bare 40 stays unmarked, but "+40" is set apart because its sign would change sides.
// A nested pair is marked once, around its inner name only. A value that is not given leaves its
// blank standing, and "$&" or "{name}" inside a value is taken literally.
test.each<[Pair, Values, english: string, arabic: string]>([
  [TURN, { name: 'Sam' }, "Sam's turn", 'الدور على [Sam]'],
  [TURN, { name: 'نورة' }, "[نورة]'s turn", 'الدور على نورة'],
  [TURN, { name: "D'Arcy 🌙" }, "D'Arcy 🌙's turn", "الدور على [D'Arcy 🌙]"],
  [TURN, { name: 'نورة 🌙' }, "[نورة 🌙]'s turn", 'الدور على نورة 🌙'],
  [TURN, { name: '$& {name}' }, "$& {name}'s turn", 'الدور على [$& {name}]'],
  [WON, { name: 'نورة', prize: 40 }, '[نورة] won 40', 'نورة فاز بـ 40'],
  [WON, { name: 'Sam', prize: '+40' }, 'Sam won +40', '[Sam] فاز بـ [+40]'],
  [WON, { name: 'نورة', prize: '10♥' }, '[نورة] won 10♥', 'نورة فاز بـ [10♥]'],
  [SCORE, { name: 'نورة', points: 0 }, 'Score of [نورة]: 0', 'نقاط نورة: 0'],
  [SCORE, { name: '@sam_1', points: '3/8' }, 'Score of @sam_1: 3/8', 'نقاط [@sam_1]: 3/8'],
  [SCORE, { name: ['You', 'أنت'], points: '٣' }, 'Score of You: [٣]', 'نقاط أنت: ٣'],
  [
    SCORE,
    { name: [...TURN, { name: 'نورة' }] },
    "Score of [نورة]'s turn: {points}",
    'نقاط الدور على نورة: {points}',
  ],
  [
    SCORE,
    { name: [...TURN, { name: 'Sam' }] },
    "Score of Sam's turn: {points}",
    'نقاط الدور على [Sam]: {points}',
  ],
])('%j with %j', ([en, ar], values, english, arabic) => {
  const [inEnglish, inArabic] = [false, true].map((is) => sentence([en, ar, values], is));
  expect([inEnglish, inArabic].map(visible)).toEqual([english, arabic]);
  // A value never turns the line: the English one stays left-to-right even around an Arabic name.
  expect([inEnglish, inArabic].map(holdsRightToLeft)).toEqual([false, true]);
  expect(withoutMarks(inEnglish)).toBe(english.replace(/[[\]]/g, ''));
});

test('Arabic has its own words for one and two, a plural up to ten, and the singular beyond', () => {
  const games = (count: number) => counted(count, 'لعبة وحدة', 'لعبتين', 'ألعاب', 'لعبة');
  // The last two digits decide: 103 leaves 3 and takes the plural, while 102 leaves 2 but is not
  // the bare two, so it takes the singular.
  expect([1, 2, 3, 10, 103].map(games)).toEqual(['لعبة وحدة', 'لعبتين', 'ألعاب', 'ألعاب', 'ألعاب']);
  expect([0, 11, 100, 102].map(games)).toEqual(Array(4).fill('لعبة'));
});

describe('outside a view', () => {
  beforeEach(() => {
    reader.locale = 'en';
  });

  it('a published text takes the same values, in either language', () => {
    const key = keyFor(TURN[0]);
    const copy = { [key]: 'Now {name} plays', [`${key}.ar`]: 'يلعب الآن {name}' };
    const android = { ...DEFAULT_REMOTE_CONFIG.ios, copy };
    const turn: Pair = [...TURN, { name: 'نورة' }];
    // This must be asked before the publication is applied, since the same pair is worded
    // differently afterwards.
    expect(visible(inReadersLanguage(turn))).toBe("[نورة]'s turn");
    expect(applyPublication({ ...DEFAULT_REMOTE_CONFIG, revision: 2, android }, () => true)).toBe(true);
    expect(visible(inReadersLanguage(turn))).toBe('Now [نورة] plays');
    reader.locale = 'ar';
    expect(inReadersLanguage(turn)).toBe('يلعب الآن نورة');
  });
});
