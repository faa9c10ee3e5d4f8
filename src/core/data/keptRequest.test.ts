/*
 * Reads one path through `requestKept` while the server first answers, then hangs, then cannot be
 * reached: the answer of the first reading is the copy that the later ones fall back on.
 */
import { expect, test, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { fakeBrowser, fakeServer, noConnection } from '@/core/fakes';
import { requestKept } from './keptRequest';

const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => ({ files: disk.files }));

test('an earlier answer serves without a connection only where it may', async () => {
  vi.useFakeTimers();
  fakeBrowser();
  changeAccount('mona');
  // A failure resolves to its message, so that both outcomes can be compared as plain values.
  async function read(orKept?: boolean | 'soon', patience = 10_000) {
    const reading = requestKept('mona', '/api/keys', { orKept }).catch((failure) => failure.message);
    await vi.advanceTimersByTimeAsync(patience);
    return reading;
  }
  fakeServer({ 'GET /api/keys': { body: 'old' } });
  expect(await read()).toBe('old');
  fakeServer({ 'GET /api/keys': 'silence' });
  // 2000 ms outlast `PATIENCE_MS` (1000), so the copy wins the race while the request still hangs.
  expect(await read('soon', 2000)).toBe('old');
  fakeServer({ 'GET /api/keys': noConnection });
  // The first reading finds out that there is none.
  for (const _reading of [1, 2]) expect(await read(true)).toBe('old');
  expect(await read()).toContain("Couldn't reach Zemb");
});
