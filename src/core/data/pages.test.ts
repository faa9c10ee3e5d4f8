import { expect, test, vi } from 'vitest';
import { behind, createPages, withoutRepeats } from './pages';

const first = { items: ['a'], next: 1 };
const page = async (number: number) => ({ items: [`page ${number}`], next: number < 2 ? number + 1 : null });

test('pages load one at a time up to the last, and a failure loses none', async () => {
  const load = vi.fn(page);
  const { store, loadAfter } = createPages(load);
  await Promise.all([loadAfter(first), loadAfter(first)]);
  load.mockRejectedValueOnce(new Error('No connection'));
  await loadAfter(first);
  expect(store.get()).toEqual({
    later: { ...(await page(1)), after: first },
    loading: false,
    error: 'No connection',
  });
  await loadAfter(first);
  await loadAfter(first);
  expect(load.mock.calls.flat()).toEqual([1, 2, 2]);
  expect(store.get()).toMatchObject({ later: { items: ['page 1', 'page 2'], next: null }, error: null });
});

test('later pages come anew as far as they reached, and stay where that fails', async () => {
  const load = vi.fn(page);
  const { store, loadAfter, renewAfter } = createPages(load);
  await loadAfter(first);
  load.mockRejectedValueOnce(new Error('No connection'));
  await renewAfter({ items: ['new'], next: 1 });
  expect(store.get().later).toMatchObject({ items: ['page 1'], after: first });
  load.mockResolvedValueOnce({ items: ['page 1, corrected'], next: 2 });
  await renewAfter({ items: ['new'], next: 1 });
  expect(store.get().later).toEqual({
    items: ['page 1, corrected'],
    next: 2,
    after: { items: ['new'], next: 1 },
  });
});

test('a page that arrives after a reset is dropped', async () => {
  const { store, loadAfter, reset } = createPages(page);
  const late = loadAfter(first);
  reset();
  await late;
  expect(store.get()).toEqual({ later: null, loading: false, error: null });
});

test('an item that slid into the next page stays where it stood first', () => {
  expect(withoutRepeats(['a1', 'b1', 'b2', 'c2'], (item) => item[0])).toEqual(['a1', 'b1', 'c2']);
});

test.each([
  ['nothing is new', 'cde', 'fg'],
  ['two are new', 'abc', 'defg'],
  ['one is gone', 'cef', 'fg'],
  ['a whole page is new', 'xyz', undefined],
])('a refreshed first page leaves no gap before the later ones when %s', (_, fresh, rest) => {
  const pageOf = (letters: string) => ({ items: [...letters], next: letters.slice(-1) });
  expect(behind(pageOf(fresh), { ...pageOf('fg'), after: pageOf('cde') }, String)?.join('')).toBe(rest);
});
