/*
 * Pins down the caption edits and the cast search, which are pure functions and so are called
 * directly with plain strings and carets.
 */
import { expect, test } from 'vitest';
import { mentionPrefix, withHashtagBegun, withMention, withoutLink } from './captionEdits';
import { matchingCast } from './cast';

const at = (place: number) => ({ start: place, end: place });

// An "@" counts only at the beginning or after whitespace, and needs 1 to 32 characters behind it.
// With 33 letters the pattern can't reach the caret, hence null.
test.each([
  ['@sa', 'sa'],
  ['hello\n@sa.m_1', 'sa.m_1'],
  ['mail@sa', null],
  ['hello @', null],
  [`@${'a'.repeat(33)}`, null],
])('the mention that %j ends in', (body, prefix) => {
  expect(mentionPrefix(body, at(body.length))).toBe(prefix);
});

test('a chosen name replaces the whole word at the caret, but a selected range is no mention', () => {
  expect(withMention('hi @salem, you', at(6), 'sami')).toEqual({ body: 'hi @sami , you', caret: at(9) });
  expect(mentionPrefix('@sami', { start: 3, end: 5 })).toBeNull();
});

test('a hashtag begins as a word of its own', () => {
  expect(['', 'sea ', 'sea'].map((text) => withHashtagBegun(text).body)).toEqual(['#', 'sea #', 'sea #']);
});

test('a link leaves no empty lines behind', () => {
  expect(withoutLink('So good https://a/1 \r\n\nhttps://a/1\n really', 'https://a/1')).toBe(
    'So good\nreally',
  );
});

test('the cast is found by role or actor, until a role stands there in full', () => {
  const cast = [
    { character: 'Pip', name: 'Sela Marrow' },
    { character: 'Orla', name: 'Ines Halvard' },
  ];
  // "pip" differs from the role in case and still finds it, while "Pip" equals it and ends the
  // suggestions.
  expect(['', 'pip', 'Pip', 'halv'].map((typed) => matchingCast(cast, typed).length)).toEqual([2, 1, 0, 1]);
});
