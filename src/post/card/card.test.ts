/*
 * Checks the saved library, the limits of a drag and the choice of ink. The library tests run
 * against a fake browser store that `deviceWith` fills, and they compare the stored list with what
 * the library holds in memory. The other tests call the pure functions of the card design
 * directly.
 */
import { expect, test, vi } from 'vitest';
import { fakeBrowser } from '@/core/fakes';
import { cardColors, cardScale, draggedLayer, offsetAfter, UNFRAMED, wholeDesign } from './cardDesign';
import { openSavedCards } from './savedCards';

/**
 * What `libraryKey` makes of the owner 'ab1': the code points in hex, 61, 62 and 31, joined by
 * hyphens.
 */
const KEY = 'zemb.card.61-62-31';
const card = (id: string) => ({ id, name: id, words: '', design: {} });

/**
 * Passing fewer `records` than `ids` leaves listed ids without a record.
 */
function deviceWith(ids: string[], records = ids) {
  const { held } = fakeBrowser();
  held.set(KEY, JSON.stringify(ids));
  for (const id of records) held.set(`${KEY}.${id}`, JSON.stringify(card(id)));
  return { held, listed: () => JSON.parse(held.get(KEY) ?? ''), library: openSavedCards('ab1') };
}

test('a saved card moves to the front, and an id without a record leaves the list', async () => {
  const { held, listed, library } = deviceWith(['a', 'lost', 'b', 'c'], ['a', 'b', 'c']);
  await library.load();
  await library.save(card('c'));
  expect(listed()).toEqual(['c', 'a', 'b']);
  await library.remove('a');
  expect(library.store.get()).toEqual([card('c'), card('b')]);
  expect(held.has(`${KEY}.a`)).toBe(false);
});

test('after a failed read, saving and deleting keep the cards that were not read', async () => {
  const { listed, library } = deviceWith(['a', 'b']);
  const { localStorage } = globalThis as unknown as { localStorage: { getItem(): string } };
  // Just one read fails, so the reads made by the later save and removal see the real list.
  vi.spyOn(localStorage, 'getItem').mockImplementationOnce(() => {
    throw new Error('The store is locked.');
  });
  await expect(library.load()).rejects.toThrow();
  expect(library.store.get()).toEqual([]);
  await library.save(card('new'));
  expect(listed()).toEqual(['new', 'a', 'b']);
  await library.remove('new');
  expect(listed()).toEqual(['a', 'b']);
});

test('a drag moves the text before the photo, in the lengths of a full card, and only so far', () => {
  const zoomed = { ...UNFRAMED, fill: false, zoom: 2 };
  const scale = cardScale(360);
  expect(draggedLayer(wholeDesign(), { ...zoomed, zoom: 1 })).toBeUndefined();
  expect(offsetAfter(draggedLayer(wholeDesign(), zoomed)!, { x: -999, y: 0 }, scale)).toEqual({
    x: -170,
    y: 0,
  });
  // The scale is 324 / 340, so 50 of travel becomes 52.469, while 999 is stopped at 0.42 * 340 =
  // 142.8.
  const { x, y } = offsetAfter(draggedLayer(wholeDesign({ text: 'Hi' }), zoomed)!, { x: 50, y: 999 }, scale);
  expect([x.toFixed(3), y.toFixed(1)]).toEqual(['52.469', '142.8']);
});

// The last row shows that ink follows membership in the dark papers and not brightness: #000001 is
// not listed, so it gets dark ink.
test.each([
  ['#F5F1EB', true, false, '#333333'],
  ['#F5F1EB', true, true, '#FFFFFF'],
  ['#F5F1EB', false, false, '#FFFFFF'],
  ['#1B2142', true, false, '#FFFFFF'],
  ['#000001', true, false, '#333333'],
])('the ink on %s (own paper %s, filled %s) is %s', (color, hasPaper, fill, ink) => {
  expect(cardColors(color, hasPaper, fill).ink).toBe(ink);
});
