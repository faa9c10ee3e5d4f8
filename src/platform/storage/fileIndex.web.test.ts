/*
 * Plays a browser's slow database opening by hand, on fake timers.
 */
import { expect, test, vi } from 'vitest';

test('a database that the browser never opens holds nothing up for long, and serves once it is there', async () => {
  vi.useFakeTimers();
  const opening: { onsuccess?(): void; result?: object } = {};
  const open = vi.fn(() => opening);
  vi.stubGlobal('indexedDB', { open });
  // Imported only now, as loading the module already opens the database.
  const { run } = await import('./fileIndex.web');
  const count = () => run('readonly', (store) => store.count());
  const first = count().catch(() => 'refused');
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await first).toBe('refused');
  await expect(count()).rejects.toThrow();
  // The refused opening is kept while the browser still owes an answer, so no second one starts.
  expect(open).toHaveBeenCalledOnce();

  const transaction = { objectStore: () => ({ count: () => ({ result: 3 }) }), oncomplete() {} };
  opening.result = { transaction: () => transaction };
  opening.onsuccess?.();
  const late = count();
  // Lets run set its own oncomplete before the next line calls it.
  await vi.advanceTimersByTimeAsync(0);
  transaction.oncomplete();
  expect(await late).toBe(3);
});
