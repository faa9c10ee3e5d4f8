/*
 * Checks the book search against a mocked HTTP layer, covering ranking, limits, validation and
 * error messages. Each test sets the reply with answer before it calls the search, and that reply
 * stays in force until the next answer.
 */
import { expect, it, vi } from 'vitest';
import { send } from '@/platform/network/http';
import { fetchGoogleBooks, findBooks } from './bookSearch';

// Vitest hoists this above the imports, so bookSearch receives the mock.
vi.mock('@/platform/network/http', () => ({ send: vi.fn() }));

/**
 * The prefix brings a one-letter id to six characters, the least that GOOGLE_BOOK_ID accepts.
 */
const volume = (id: string, title: string, more = {}) => ({
  id: `book-${id}`,
  volumeInfo: { title, ...more },
});

function answer(body: unknown, status = 200) {
  vi.mocked(send).mockResolvedValue({
    status,
    ok: status < 300,
    text: async () => JSON.stringify(body),
  } as never);
}

/**
 * The last two share an id, so only the first of them survives. Its accent and exclamation mark
 * vanish when titles are compared.
 */
const shelf = [
  volume('a', 'Sand', { authors: ['Ann Wells'] }),
  volume('b', 'Children of Wells'),
  volume('c', 'Rivers'),
  volume('d', 'Wells Run Dry'),
  volume('e', 'Wélls!'),
  volume('e', 'Wells'),
];

// For "wells", e matches exactly, d starts with it, b contains it and a has it in the author,
// while c drops out. The last three queries skip ranking and keep the order of the answer.
it.each([
  [' wells ', 'edba'],
  ['sand wel', 'a'],
  ['ISBN: 978-3-16-148410-0', 'abcde'],
  ['intitle:nothing', 'abcde'],
  ['?!', 'abcde'],
])('orders the answer to %j as %s', async (query, order) => {
  answer({ items: shelf });
  const found = await fetchGoogleBooks({ query }, 'key');
  expect(found.map(({ id }) => id.at(-1)).join('')).toBe(order);
});

it('keeps twelve', async () => {
  answer({ items: Array.from({ length: 24 }, (_, index) => volume(`${index}`, 'Wells')) });
  expect(await fetchGoogleBooks({ query: 'wells' }, 'key')).toHaveLength(12);
});

it('takes only believable facts, and never the address of a cover', async () => {
  const imageLinks = { thumbnail: 'https://elsewhere.example/x' };
  answer({
    items: [
      volume('a', 'Wells', { authors: ['A', 'B'], publishedDate: '2023-05-01', pageCount: 90, imageLinks }),
      volume('b', 'Wells', { authors: [], publishedDate: '0000', pageCount: 100_000 }),
      volume('c', ' '),
      volume('../x', 'Wells'),
    ],
  });
  const [first, ...rest] = await findBooks({ query: 'wells' });
  expect(first).toMatchObject({ bookId: 'book-a', artist: 'A, B', year: '2023', book: { pages: 90 } });
  expect(first.posterPath).toContain('/books/content?id=book-a&');
  // The second volume keeps only its title: year 0 and 100,000 pages fall outside the limits. The
  // blank title and the id with a slash are dropped.
  expect(rest.map(({ book }) => book)).toEqual([{ title: 'Wells' }]);
});

it('finds no book for an id that is unknown, malformed or answered with another', async () => {
  answer({}, 404);
  expect(await findBooks({ id: 'book-a' })).toEqual([]);
  answer(volume('b', 'Wells'));
  expect(await findBooks({ id: 'book-a' })).toEqual([]);
  expect(await findBooks({ id: 'book-b' })).toHaveLength(1);
  answer({}, 500);
  // The id fails the pattern before anything is sent, so the 500 is not reached.
  expect(await findBooks({ id: '../secret' })).toEqual([]);
});

it('fails in its own words', async () => {
  answer({}, 404);
  await expect(findBooks({ query: 'x' })).rejects.toThrow("Couldn't load books. Try again.");
  await expect(fetchGoogleBooks({ query: 'x' }, '')).rejects.toThrow('Book search is unavailable.');
});
