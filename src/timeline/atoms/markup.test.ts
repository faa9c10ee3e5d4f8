/*
 * Pins down how `markupRuns` splits styled text and how `pieces` finds links, tags and mentions,
 * with Arabic cases beside the Latin ones. Runs and pieces are flattened to short strings so that
 * each case reads as a table row.
 */
import { expect, it } from 'vitest';
import { markupRuns, pieces } from './markup';

/** Writes runs as "bi:text", with the first letters of their styles. */
const written = (text: string) =>
  markupRuns(text).map(
    (run) => `${run.bold ? 'b' : ''}${run.italic ? 'i' : ''}${run.strike ? 's' : ''}:${run.text}`,
  );

// In '***x***' the first two stars open the bold pair, so the third belongs to its content and the
// last star is left over as plain text.
it.each([
  ['', []],
  ['a **b** c', [':a ', 'b:b', ': c']],
  ['**a** and **b**', ['b:a', ': and ', 'b:b']],
  ['**a *b* c**', ['b:a ', 'bi:b', 'b: c']],
  ['~~**both**~~', ['bs:both']],
  ['***x***', ['b:*x', ':*']],
  ['*word*', ['i:word']],
  ['*كلمة* بعدها', ['i:كلمة', ': بعدها']],
])('markup in %j', (text, runs) => {
  expect(written(text)).toEqual(runs);
});

// Spaces inside the markers, stars touching letters or digits, unclosed pairs and line breaks all
// leave one unstyled run.
it.each(['** a**', '2*3*4', 'an *open word', '**one\ntwo**', 'a*word*', '*a * b', '~~ a~~'])(
  '%j stays as written',
  (text) => {
    expect(written(text)).toEqual([`:${text}`]);
  },
);

it.each([
  ['plain', ['plain']],
  ['See https://a.test/x.', ['See ', 'link https://a.test/x', '.']],
  ['شف https://a.test/x، حلو', ['شف ', 'link https://a.test/x', '، حلو']],
  ['(https://a.test/#b)', ['(', 'link https://a.test/#b', ')']],
  ['(https://a.test/Tram_(film))', ['(', 'link https://a.test/Tram_(film)', ')']],
  ['http:// alone', ['http:// alone']],
  ['mail a@b.test or @lina.', ['mail a@b.test or ', 'mention @lina', '.']],
  ['x#قهوة اليوم', ['x', 'tag #قهوة', ' اليوم']],
])('references in %j', (text, expected) => {
  const found = pieces(text);
  expect(found.map((piece) => (piece.kind ? `${piece.kind} ${piece.text}` : piece.text))).toEqual(expected);
  // The pieces joined together must give back the text exactly, so a cut that loses or repeats a
  // character fails here.
  expect(found.map((piece) => piece.text).join('')).toBe(text);
});
