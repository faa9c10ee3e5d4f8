/*
 * Checks the searches, their pictures and the reading of shared links through the HTTP routes of a
 * test server, as one signed-up person. `search` evens out the different forms of the answers, so
 * the same checks run over songs, books, GIFs and places.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Call, startServer, type TestServer } from '../testing';
import { TRACKS } from './songs';

let server: TestServer;
let call: Call;

beforeAll(async () => {
  server = await startServer();
  ({ call } = await server.person('noura'));
});
afterAll(() => server.stop());

async function search(path: string, query: string): Promise<Record<string, never>[]> {
  const { body } = await call(`GET ${path}${encodeURIComponent(query)}`);
  // Books answer with `items` and GIFs with `data`. If none of the three keys is there, the body
  // itself is taken as the list.
  return body.items ?? body.data ?? body.results ?? body;
}

const SONGS = '/api/mobile/compose/candidates?kind=listening&q=';
const BOOKS = '/books/v1/volumes?q=';
const GIFS = '/api/mobile/giphy/search?q=';

// Some queries are spelled unlike the lists on purpose: «روايه» has to find titles with «رواية»,
// and «شكراً» the GIF whose words have «شكرا».
test.each([
  [SONGS, ['love', 'Summer', 'jazz', 'حب', 'امي', 'خليجي']],
  [BOOKS, ['history', 'magic', 'روايه', 'شعر']],
  [GIFS, ['thanks', 'lol', 'مبروك', 'شكراً']],
  ['/api/place-search?lat=24.7&lng=46.6&lang=ar&q=', ['coffee', 'airport', 'مطعم', 'قهوة']],
])('%s finds what people look for, and nothing for nonsense', async (path, queries) => {
  for (const query of queries) expect(await search(path, query), query).not.toEqual([]);
  expect(await search(path, 'zzqx')).toEqual([]);
});

test('every song, book and GIF has its picture', async () => {
  const songs = await Promise.all(TRACKS.map(({ title }) => search(SONGS, title)));
  const addresses: string[] = [
    ...songs.map(([song]) => song.posterPath),
    ...(await search(BOOKS, '')).map(({ id }) => `http://localhost/uploads/demo/books/${id}.webp`),
    ...(await search(GIFS, '')).map(({ originalURL }) => originalURL),
  ];
  for (const address of addresses) {
    // Just the path is requested, since the test server is called directly whatever host the
    // address names.
    expect((await call(`GET ${new URL(address).pathname}`)).status, address).toBe(200);
  }
});

const SONG = 'https://open.spotify.com/track/papermoons04?si=1';
const BOOK = 'https://books.example/books?id=slowrivers1';
const PAGE = 'http://10.0.0.1/admin';

// `toMatchObject` compares the named fields alone. The rows show that quotation marks around a
// link do not spoil its id, that a link at the end is cut from the caption, and that `/movie/101`
// on another host stays a plain link.
test.each([
  [
    { text: `On repeat\n${SONG}` },
    {
      kind: 'listening',
      caption: 'On repeat',
      media: { title: 'Paper Moons', provider: 'spotify', artworkUrl: expect.stringMatching(/^http/) },
    },
  ],
  [
    { url: 'https://www.themoviedb.org/movie/101-the-last-lighthouse' },
    { kind: 'watching', media: { title: 'The Last Lighthouse' } },
  ],
  [{ text: `سمعتوا «${SONG}»؟` }, { kind: 'listening', media: { title: 'Paper Moons' } }],
  [{ text: `Read ${BOOK}` }, { kind: 'book', bookId: 'slowrivers1', caption: 'Read', url: BOOK }],
  [{ url: 'https://films.example/movie/101' }, { kind: 'link' }],
  [{ url: 'no address' }, { kind: 'link', url: 'no address' }],
  [
    { url: PAGE, text: 'Look' },
    { kind: 'link', caption: 'Look', url: PAGE },
  ],
  [{ text: 'Only words' }, { kind: 'text', caption: 'Only words' }],
])('the share %j is understood', async (shared, expected) => {
  expect((await call('POST /api/mobile/share-resolve', shared)).body).toMatchObject(expected);
});

test('a link that stands in its text is not given a second time', async () => {
  const caption = `Look: ${PAGE}`;
  // `toEqual` would fail if the answer also carried a `url`, which the looser match above would
  // let through.
  expect((await call('POST /api/mobile/share-resolve', { text: caption })).body).toEqual({
    kind: 'link',
    caption,
  });
});
