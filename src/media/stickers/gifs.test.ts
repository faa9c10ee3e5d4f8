/*
 * Checks the stored list of recent GIFs on fake files: its length, its order, its separation by
 * account and its recovery from unreadable content.
 */
import { expect, it, vi } from 'vitest';
import { accountFolder } from '@/core/data/offlineCache';
import { files } from '@/platform/storage/files';
import { readRecentGifs, rememberGif } from './gifs';

vi.mock('@/platform/storage/files', async () => (await import('@/core/fakeFiles')).fakeFiles());

const gif = (id: number) => ({ id: `${id}`, title: '', previewURL: 'p', originalURL: 'o' });

it('keeps the last 24 GIFs of an account, each once', async () => {
  // The 25th GIF pushes out number 1. Using 10 again moves it to the front, which leaves 10, 25,
  // 24 and so on down to 2, still 24 in all.
  for (let id = 1; id <= 25; id += 1) await rememberGif('noura', gif(id));
  await rememberGif('noura', gif(10));
  const ids = (await readRecentGifs('noura')).map(({ id }) => id);
  expect([ids.length, ids[0], ids[1], ids.at(-1), ids.lastIndexOf('10')]).toEqual([24, '10', '25', '2', 0]);
  expect(await readRecentGifs('omar')).toEqual([]);
});

// The first text doesn't parse, the second parses to something that is no list, and the third is a
// list without a single usable GIF.
it.each(['{', '"text"', '[null, 4]'])('starts anew from the damaged file %s', async (text) => {
  await files.write(`${accountFolder('sami', 'gifs')}recent.json`, text);
  expect(await rememberGif('sami', gif(1))).toEqual([gif(1)]);
});
