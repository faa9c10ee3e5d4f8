/*
 * Runs `storedValue` and `storedPer` against a browser storage kept in a Map, which `beforeEach`
 * replaces and seeds with one song, so no test sees another's writes. A test changes a value and
 * then compares what it shows, what its promise answers or what text `held` has. A locked store is
 * one `getItem` or `setItem` that throws once; another tab is a direct write to `held` followed by
 * a storage event.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeBrowser, listenFor } from '../fakes';
import { storedPer, storedValue } from './storedValue';

const list = { fallback: [] as string[], parse: (text: string): string[] => [...JSON.parse(text)] };
const adding = (song: string) => (songs: string[]) => [...songs, song];
const refuse = () => {
  throw new Error('The store is locked.');
};

let held: Map<string, string>;
const storage = () => (globalThis as unknown as { localStorage: Record<string, () => unknown> }).localStorage;
beforeEach(() => {
  ({ held } = fakeBrowser());
  held.set('songs', '["old"]');
});

test('a change before the read shows at once and lands on top of what is stored', async () => {
  const songs = storedValue('songs', list);
  const written = songs.update(adding('new'));
  // Nothing is read yet, so the change ran on the empty fallback; the read then runs it again on
  // `["old"]`.
  expect(songs.get()).toEqual(['new']);
  expect(await written).toBe(true);
  expect(songs.get()).toEqual(['old', 'new']);
  expect(held.get('songs')).toBe('["old","new"]');
});

test('what could not be read is not written over, and the change waits for the next read', async () => {
  // Only the first read throws. `first` stays in `waiting`, `second` joins it, and the next read
  // applies both in that order.
  vi.spyOn(storage(), 'getItem').mockImplementationOnce(refuse);
  const songs = storedValue('songs', list);
  expect(await songs.update(adding('first'))).toBe(false);
  expect(held.get('songs')).toBe('["old"]');
  await songs.update(adding('second'));
  expect(held.get('songs')).toBe('["old","first","second"]');
});

test('a change lands on top of what another tab has stored meanwhile', async () => {
  // Must come before `storedValue`, which starts listening for other tabs as soon as it is made.
  const hear = listenFor('storage');
  const songs = storedValue('songs', list);
  await songs.load();
  held.set('songs', '["old","theirs"]');
  hear({ key: 'songs' });
  await songs.update(adding('mine'));
  expect(held.get('songs')).toBe('["old","theirs","mine"]');
});

test('a choice wins over a read that is under way, and tells when it was not kept', async () => {
  vi.spyOn(storage(), 'setItem').mockImplementationOnce(refuse);
  const songs = storedValue('songs', list);
  // Not awaited: `set` empties `waiting`, so the text that arrives later is dropped.
  const reading = songs.load();
  expect(await songs.set(['chosen'])).toBe(false);
  expect(await reading).toEqual(['chosen']);
});

test('of all that changes while a value is being written, only the last follows', async () => {
  const score = storedValue('score', { fallback: 0, parse: Number });
  await score.load();
  const writes = vi.spyOn(storage(), 'setItem');
  // 10 is written at once; 20, 30 and 40 share the one run that follows, which formats `newest`
  // only when it begins.
  expect(await Promise.all([10, 20, 30, 40].map(score.set))).toEqual([true, true, true, true]);
  expect(writes.mock.calls).toEqual([
    ['score', '10'],
    ['score', '40'],
  ]);
});

test('each account has its own value, and nonsense counts as none', async () => {
  held.set('songs.noura', '{');
  const songsOf = storedPer((userId) => `songs.${userId}`, list);
  await songsOf('noura').update(adding('hers'));
  await songsOf('omar:1').update(adding('his'));
  expect(songsOf('noura').get()).toEqual(['hers']);
  expect(held.get('songs.omar_1')).toBe('["his"]');
});
