import { expect, test, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { fakeBrowser, fakeServer, noConnection } from '@/core/fakes';
import { sendLeftovers, unsentOf } from './leftovers';

const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => ({ files: disk.files }));
vi.mock('@/platform/zembNative', () => ({ ZembNative: {} }));
vi.mock('@/design/controls/alert', () => ({}));

test('the server hears of what an earlier version had given up once there is a connection', async () => {
  fakeBrowser();
  changeAccount('mona');
  disk.held.set('file:/documents/zemb-offline/mona/given-up/key-1', 'Regretted');
  const server = fakeServer({ 'DELETE /api/mobile/posts': noConnection });
  await sendLeftovers('mona');
  expect(await unsentOf('mona', 'given-up')).toMatchObject([{ key: 'key-1', draft: 'Regretted' }]);
  server.answers['DELETE /api/mobile/posts'] = { body: {} };
  await sendLeftovers('mona');
  expect(server.calls.map(({ path }) => path)).toEqual(Array(2).fill('/api/mobile/posts?key=key-1'));
  expect([...disk.held.keys()]).toEqual([]);
});
