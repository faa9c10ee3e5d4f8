import { afterEach, expect, test, vi } from 'vitest';
import { fakeBrowser, fakeServer, noConnection } from '@/core/fakes';
import { targetOfShare } from './incomingShare';

// Vitest lifts these mocks above the imports, so `incomingShare` already loads with them.
vi.mock('@/platform/sharing/incomingShares', () => ({
  takeIncomingShare: async (handle: string) => {
    // This handle plays files that cannot be fetched; any other yields a jpg and a png.
    if (handle === 'lost') throw new Error('The files are gone.');
    return ['file:/a.jpg', 'file:/b.png'];
  },
}));
vi.mock('../slots/bookSearch', () => ({
  findBooks: async ({ id }: { id: string }) =>
    id === 'known' ? [{ targetType: 'book', title: 'Rivers' }] : [],
}));
afterEach(() => vi.unstubAllGlobals());

const url = 'https://page.example/1';
const media = (sourceUrl: string) => ({ id: '7', title: 'Kites', artworkUrl: '/7.webp', sourceUrl });
const thought = (caption: string) => ({ to: 'composer', kind: 'thought', seed: { caption } });

function targetFor(answer: object, shared: { text?: string; url?: string; handle?: string }) {
  fakeBrowser();
  // An error is passed on bare to stand for a failed request, while any other answer becomes the
  // response body.
  fakeServer({ 'POST /api/mobile/share-resolve': answer instanceof Error ? answer : { body: answer } });
  return targetOfShare({ text: '', url: '', handle: null, ...shared }, new AbortController().signal);
}

test.each([
  ['a song', { kind: 'listening', media: media(url) }, { to: 'song', caption: '', media: { id: '7' } }],
  ['a song without its details', { kind: 'listening' }, thought(`Look\n${url}`)],
  [
    'a show',
    { kind: 'watching', caption: 'Good', media: media('https://www.themoviedb.org/tv/7') },
    {
      kind: 'watching',
      seed: { caption: 'Good', selected: { targetType: 'show', targetId: 7, posterPath: '/7.webp' } },
    },
  ],
  ['a show from another site', { kind: 'watching', media: media(url) }, thought(`Look\n${url}`)],
  [
    'a book',
    { kind: 'book', bookId: 'known' },
    { kind: 'watching', seed: { selected: { title: 'Rivers' } } },
  ],
  [
    'a book that is not found',
    { kind: 'book', bookId: 'other', caption: 'Read', url },
    thought(`Read\n${url}`),
  ],
  ['a page', { kind: 'link', url }, thought(url)],
  ['no answer', noConnection, thought(`Look\n${url}`)],
])('%s', async (_name, answer, target) => {
  // Every row shares the same text and link, so "Look" in a target shows that the shared words
  // were used and not the server's caption. Only the fields that a row names are compared.
  expect(await targetFor(answer, { text: 'Look', url })).toMatchObject(target);
});

test('images become a photo post, and without them the text still counts', async () => {
  expect(await targetFor({}, { text: 'Look', handle: 'staged' })).toMatchObject({
    kind: 'photo',
    seed: {
      caption: 'Look',
      photos: [{ fileName: 'a.jpg', mimeType: 'image/jpeg' }, { mimeType: 'image/png' }],
    },
  });
  // Neither files nor server answer here, and the text alone still makes a thought.
  expect(await targetFor(noConnection, { text: 'Look', handle: 'lost' })).toEqual(thought('Look'));
  // With no text either, nothing is left to compose.
  expect(await targetFor({}, { handle: 'lost' })).toEqual({ to: 'home' });
});
