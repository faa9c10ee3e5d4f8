/*
 * Checks that failures of the browser's storage reach the caller as sentences for people, with the
 * file index and its transactions mocked.
 */
import { expect, test, vi } from 'vitest';
import { files } from './files.web';

const run = vi.hoisted(() => vi.fn());
vi.mock('./fileIndex.web', () => ({ exists: () => false, mark() {}, unmark() {}, run }));

test('a file that finds no more room says so', async () => {
  // The count that follows the failed write is refused too, and is taken as 0.
  run.mockRejectedValue(new DOMException('Full', 'QuotaExceededError'));
  await expect(files.write('kept:///a.json', '{}')).rejects.toThrow(/^There is no room left on this device/);
});

test('a file that the browser has lost is told of in words for people', async () => {
  run.mockResolvedValue(undefined);
  await expect(files.readBytes('zemb-file:/documents/a.jpg')).rejects.toThrow(
    /^This file is no longer available/,
  );
});
