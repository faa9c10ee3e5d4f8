/*
 * Checks what counts as a link worth offering and how values from a share are cleaned. Tables pair
 * an input with its expected result for songs and film pages, while the share case goes through
 * trimming, cutting and refusal field by field. The functions tested keep no state between calls,
 * so the cases need no setup or order.
 */
import { expect, test } from 'vitest';
import { extractMusicUrl } from './musicLinks';
import { parseShareParams, sharedTitle } from './shareParams';

const song = 'https://open.spotify.com/track/1';

// In the second row the first link fails the host check, so the search goes on to the next.
test.each([
  [`listen: ${song}.`, song],
  [`(https://example.com/x) then ${song}) wow`, song],
  [`سمعتوا ${song}؟ حلوة`, song],
  ['HTTPS://SONG.LINK/s/1!', 'HTTPS://SONG.LINK/s/1'],
  ['https://music.amazon.co.uk/albums/1', 'https://music.amazon.co.uk/albums/1'],
  ['https://open.spotify.com/', null],
  ['https://open.spotify.com:443/track/1', null],
  ['https://me@open.spotify.com/track/1', null],
  ['https://open.spotify.com.example.com/track/1', null],
  ['https://youtu.be/abc', null],
  ['no link here', null],
])('%s offers %s', (text, link) => {
  expect(extractMusicUrl(text, true)).toBe(link);
});

test('a video counts as a song while writing', () => {
  expect(extractMusicUrl('https://youtu.be/abc')).toBe('https://youtu.be/abc');
});

test('share parameters are cleaned', () => {
  const long = `https://example.com/${'a'.repeat(3000)}`;
  expect(parseShareParams({ url: ` ${long}`, text: ' hi ', handle: 5 })).toEqual({
    url: long.slice(0, 2048),
    text: 'hi',
    handle: null,
  });
  expect(parseShareParams({ url: 'https://me@example.com/' }).url).toBe('');
  expect(parseShareParams({ url: 'javascript:alert(1)' }).url).toBe('');
  // The emoji takes two UTF-16 units, 4001 in all; the cut at 4000 would leave half of it, so that
  // half goes too.
  expect(parseShareParams({ text: `${'a'.repeat(3999)}😀` }).text).toBe('a'.repeat(3999));
  const handle = '0f8fad5b-d9cb-469f-a165-70867728950e';
  expect(parseShareParams({ handle }).handle).toBe(handle);
  // The pattern accepts lower-case hex digits alone.
  expect(parseShareParams({ handle: handle.toUpperCase() }).handle).toBeNull();
});

// 9007199254740993 is 2^53 + 1, which a number cannot hold exactly: it would round to another
// film's id.
test.each([
  ['https://www.themoviedb.org/movie/27205-a-film', { targetType: 'movie', targetId: 27205 }],
  ['https://themoviedb.org/tv/1396', { targetType: 'show', targetId: 1396 }],
  ['https://themoviedb.org/movie/0123', null],
  ['http://themoviedb.org/movie/1', null],
  ['https://themoviedb.org/movie/9007199254740993', null],
  ['https://themoviedb.org/movie/12x', null],
])('%s is %o', (url, title) => {
  expect(sharedTitle(url)).toEqual(title);
});
