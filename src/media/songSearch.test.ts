/*
 * Runs the song lookup against a fake music search and checks which candidate wins, which
 * addresses are accepted and what is remembered. The module under test is loaded anew before each
 * test, so a song found in one test can't answer for another, and the calls that the server counts
 * belong to that test alone.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { fakeServer, noConnection } from '@/core/fakes';
import { ORIGIN } from '@/core/mediaUrls';

const CLIP = 'https://a.clips.test/1.m4a';
const song = (trackName: string, artistName: string, previewUrl = CLIP) => ({
  trackName,
  artistName,
  previewUrl,
});

let fetchSongPreviewUrl: typeof import('./songSearch').fetchSongPreviewUrl;
beforeEach(async () => {
  vi.stubEnv('EXPO_PUBLIC_SONG_PREVIEW_DOMAINS', 'clips.test');
  // The module reads its domains and creates its map of found songs once, as it loads. The setting
  // therefore has to be stubbed before the import, and an ordinary import at the top would come
  // too early.
  vi.resetModules();
  ({ fetchSongPreviewUrl } = await import('./songSearch'));
});

const answering = (...results: object[]) => fakeServer({ 'GET /search': { body: { results } } });
const termOf = ({ path }: { path: string }) => new URLSearchParams(path.split('?')[1]).get('term');

it('searches once for the song itself and its first artist', async () => {
  const server = answering(song('Song', 'Artist A feat. D'));
  // Neither call is awaited before the other starts, so the second can't be answered from the
  // remembered songs and has to share the running search.
  const asked = [1, 2].map(() =>
    fetchSongPreviewUrl('Song (Live) - Remastered', 'Artist A, Artist B & C · Album'),
  );
  expect(await Promise.all(asked)).toEqual([CLIP, CLIP]);
  // The title loses " - Remastered" and "(Live)" and is folded to "song"; the artist is cut at the
  // first comma and keeps its capitals.
  expect(server.calls.map(termOf)).toEqual(['song Artist A']);
});

it.each([
  [false, 'first'],
  [true, 'second'],
])('with exact %s the %s candidate wins', async (exact, winner) => {
  // The row without an artist is dropped, and "Zoé" folds to "zoe", so two candidates are left.
  // Without exact the first is taken; with it "SONG" equals the whole title, which is tried before
  // titles without their brackets.
  answering(
    song('Song', ''),
    song('Song (Remix)', 'Zoé', 'https://a.clips.test/first'),
    song('SONG', 'Zoe', 'https://a.clips.test/second'),
  );
  expect(await fetchSongPreviewUrl('Song', 'Zoe', exact)).toBe(`https://a.clips.test/${winner}`);
});

it.each([
  'http://a.clips.test/1.m4a',
  'https://clips.test.evil.test/1.m4a',
  'https://notclips.test/1.m4a',
  'clip',
])('never plays from %s, and remembers that', async (address) => {
  const server = answering(song('Song', 'Zoe', address));
  expect(await fetchSongPreviewUrl('Song', 'Zoe')).toBeNull();
  // Case and outer spaces don't count in the key, and a remembered null is an answer too, so no
  // second search goes out.
  expect(await fetchSongPreviewUrl('song ', 'ZOE')).toBeNull();
  expect(server.calls).toHaveLength(1);
});

it.each([
  ['/uploads/demo/clips/hum.m4a', true],
  ['/uploads/demo/../../api/mobile/boofs/1/photo', false],
])('of our own server, wherever it stands, %s is played: %s', async (path, played) => {
  // The second path begins with the folder of the clips, but parsing resolves the dots to
  // /api/mobile/boofs/1/photo, which lies outside it.
  answering(song('Song', 'Zoe', ORIGIN + path));
  expect(await fetchSongPreviewUrl('Song', 'Zoe')).toBe(played ? ORIGIN + path : null);
});

it('asks again after a failure', async () => {
  // Neither a lost connection nor a status of 500 gets as far as storing a result, so the same
  // song is searched for each time until an answer comes.
  const server = fakeServer({ 'GET /search': noConnection });
  expect(await fetchSongPreviewUrl('Song', 'Zoe')).toBeNull();
  server.answers['GET /search'] = { status: 500 };
  expect(await fetchSongPreviewUrl('Song', 'Zoe')).toBeNull();
  server.answers['GET /search'] = { body: { results: [song('Song', 'Zoe')] } };
  expect(await fetchSongPreviewUrl('Song', 'Zoe')).toBe(CLIP);
});
