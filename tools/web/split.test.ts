/*
 * Runs `split` once over eight invented modules, numbered by position, and checks the shared
 * result from three sides: the first script, what each door fetches, and how often a module is
 * copied.
 */
import { expect, test } from 'vitest';
import { type BundledModule, split } from './split';

const [main, text, chat, composer, game, stickers, emoji, clock] = [0, 1, 2, 3, 4, 5, 6, 7];
/**
 * 9000 characters put even a single shared module above the 4000 at which `split` makes a part of
 * its own; `clock`, with 5, stays below.
 */
const large = (needs: number[] = [], opens: number[] = []) => ({ code: 'x'.repeat(9000), needs, opens });

const modules = new Map<number, BundledModule>([
  [main, large([text], [chat, composer, game, text])],
  [text, large()],
  [chat, large([text, stickers, clock])],
  [composer, large([stickers], [emoji])],
  [game, large([clock, text])],
  [stickers, large([emoji])],
  [emoji, large([text])],
  [clock, { code: 'small', needs: [], opens: [] }],
]);
const { first, parts, doors } = split(modules, [main]);
/**
 * The default sort compares as text, which works here because each id has one digit.
 */
const fetched = (door: number) =>
  doors
    .get(door)
    ?.flatMap((part) => parts[part])
    .sort();

test('what only lazy screens share stays out of the first script', () => {
  expect(first).toEqual([main, text]);
});

test('a door fetches all that it lacks and nothing else', () => {
  expect(fetched(chat)).toEqual([chat, stickers, emoji, clock]);
  expect(fetched(composer)).toEqual([composer, stickers, emoji]);
  expect(fetched(game)).toEqual([game, clock]);
  expect(fetched(emoji)).toEqual([emoji]);
  expect(fetched(text)).toBeUndefined();
});

test('large shared code travels once; small code is repeated', () => {
  const copies = (id: number) => parts.filter((part) => part.includes(id)).length;
  // `clock` is needed by `chat` and `game`, so it is repeated in both their parts.
  expect([copies(stickers), copies(emoji), copies(clock)]).toEqual([1, 1, 2]);
});
