import { expect, test, vi } from 'vitest';
import { files } from './files.web';

vi.mock('./fileIndex.web', () => ({
  exists: () => false,
  mark() {},
  unmark() {},
  run: () => Promise.reject(new DOMException('Full', 'QuotaExceededError')),
}));

test('a file that finds no more room says so', async () => {
  await expect(files.write('kept:///a.json', '{}')).rejects.toThrow(/^There is no room left on this device/);
});
