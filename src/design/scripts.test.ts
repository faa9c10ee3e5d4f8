import { expect, test } from 'vitest';
import { hasArabicBlock, hasArabicScript, holdsRightToLeft, splitEmoji, startsRightToLeft } from './scripts';

test('one Hebrew or Arabic character makes a text right-to-left', () => {
  expect(holdsRightToLeft('Hello')).toBe(false);
  expect(holdsRightToLeft('Hello 👋 123')).toBe(false);
  expect(holdsRightToLeft('Hello سارة')).toBe(true);
  expect(holdsRightToLeft('Hello \u2068سارة\u2069')).toBe(false);
  expect(holdsRightToLeft('שלום')).toBe(true);
  expect(holdsRightToLeft('ﷺ')).toBe(true);
});

test('a text being written keeps the direction of its first letter', () => {
  expect(['12 مرحبا hi', 'hi مرحبا', '…'].map(startsRightToLeft)).toEqual([true, false, false]);
});

test('letters of the Arabic supplement belong to the script but not to the block', () => {
  expect([hasArabicBlock('ݐ'), hasArabicScript('ݐ')]).toEqual([false, true]);
  expect([hasArabicBlock('abc'), hasArabicScript('abc ١٢')]).toEqual([false, true]);
});

test.each([
  ['Plain text, 100 % of it', null],
  ['Hi 👋🏽', ['Hi ', '👋🏽', '']],
  ['👩‍👩‍👧‍👦 home', ['', '👩‍👩‍👧‍👦', ' home']],
  ['🇸🇦🇰🇼', ['', '🇸🇦', '', '🇰🇼', '']],
  ['I ❤️ صقر', ['I ', '❤️', ' صقر']],
  ['“quoted” — 和', null],
  ['10♠\ufe0e', null],
])('emoji runs of %j', (text, pieces) => {
  expect(splitEmoji(text)).toEqual(pieces);
});
