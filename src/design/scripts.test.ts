/*
 * Pins down how texts of mixed direction are judged and marked, and how emoji are cut out of them.
 * The cases lean on the edges: values set apart by isolates, links, phone numbers and joined
 * emoji.
 */
import { expect, test } from 'vitest';
import {
  hasArabicBlock,
  hasArabicScript,
  holdsRightToLeft,
  inWrittenOrder,
  splitEmoji,
  startsRightToLeft,
} from './scripts';

test('one Hebrew or Arabic character makes a text right-to-left', () => {
  expect(holdsRightToLeft('Hello')).toBe(false);
  expect(holdsRightToLeft('Hello 👋 123')).toBe(false);
  expect(holdsRightToLeft('Hello سارة')).toBe(true);
  // The isolates U+2068 and U+2069 enclose a value, which does not count towards the direction of
  // the line.
  expect(holdsRightToLeft('Hello \u2068سارة\u2069')).toBe(false);
  expect(holdsRightToLeft('שלום')).toBe(true);
  expect(holdsRightToLeft('ﷺ')).toBe(true);
});

// When nothing but a value holds letters, as in the case ending in "· 3", the value's own first
// letter decides.
test.each([
  [true, '12 مرحبا hi'],
  [true, 'قهوة I love'],
  [true, '«قهوة» I love'],
  [true, '\u2068Noura\u2069 وصلت'],
  [true, '\u2068قهوة I love\u2069 · 3'],
  [false, 'I love قهوة!'],
  [false, '\u2068سارة\u2069 has arrived'],
  [false, '…'],
])('a text runs (%s) the way of its first letter: %s', (rightToLeft, text) => {
  expect(startsRightToLeft(text)).toBe(rightToLeft);
});

// A row with `undefined` takes the default `marked = text`, meaning that the text must come back
// unchanged.
test.each([
  ['شفت @sami_1 و #film؟', 'شفت <@sami_1 و <#film؟'],
  ['I love #قهوة, @sami', 'I love >#قهوة, <@sami'],
  ['اكتب إلى sami@zemb.example أو https://zemb.example/@sami#top', undefined],
  ['@sami: #film', undefined],
  ['اتصل على 050 123-4567 أو +966501234567', 'اتصل على <050< <123<-<4567 أو <+966501234567'],
  ['رقمي ٠٥٠ ١٢٣ ٤٥٦٧', 'رقمي <٠٥٠< <١٢٣< <٤٥٦٧'],
  ['بين 10 و 20 عند https://zemb.example/?q=+966501234567', undefined],
])(
  'among words of the other direction names and phone numbers read as they were written: %s',
  (text, marked = text) => {
    // The invisible marks are made readable: "<" is left-to-right, U+200E, and ">" is
    // right-to-left, U+200F.
    expect(inWrittenOrder(text).replaceAll('\u200e', '<').replaceAll('\u200f', '>')).toBe(marked);
  },
);

test('letters of the Arabic supplement belong to the script but not to the block', () => {
  expect([hasArabicBlock('ݐ'), hasArabicScript('ݐ')]).toEqual([false, true]);
  expect([hasArabicBlock('abc'), hasArabicScript('abc ١٢')]).toEqual([false, true]);
});

// Two flags side by side leave an empty piece between them, which keeps emoji at the odd places.
test.each([
  ['Plain text, 100 % of it', null],
  ['Hi 👋🏽', ['Hi ', '👋🏽', '']],
  ['👩‍👩‍👧‍👦 home', ['', '👩‍👩‍👧‍👦', ' home']],
  ['🇸🇦🇰🇼', ['', '🇸🇦', '', '🇰🇼', '']],
  [
    '\u{1f3f4}\u{e0067}\u{e0062}\u{e0065}\u{e006e}\u{e0067}\u{e007f} 1 : 0',
    ['', '\u{1f3f4}\u{e0067}\u{e0062}\u{e0065}\u{e006e}\u{e0067}\u{e007f}', ' 1 : 0'],
  ],
  ['I ❤️ صقر', ['I ', '❤️', ' صقر']],
  ['“quoted” — 和', null],
  ['10♠\ufe0e', null],
])('emoji runs of %j', (text, pieces) => {
  expect(splitEmoji(text)).toEqual(pieces);
});
