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
  async function read(orKept?: boolean) {
    const reading = requestKept('mona', '/api/keys', { orKept }).catch((failure) => failure.message);
    await vi.advanceTimersByTimeAsync(10_000);
    return reading;
  }
  fakeServer({ 'GET /api/keys': { body: 'old' } });
  expect(await read()).toBe('old');
  fakeServer({ 'GET /api/keys': noConnection });
  // The first reading finds out that there is none.
  for (const _reading of [1, 2]) expect(await read(true)).toBe('old');
  expect(await read()).toContain("Couldn't reach Zemb");
});
