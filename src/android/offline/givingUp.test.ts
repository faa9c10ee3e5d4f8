/*
 * Runs `giveUp` against a fake server and a fake disk. One test loses the connection and sends the
 * leftover later; the other finds the post already out and checks the question put to its writer.
 */
import { expect, test, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { fakeBrowser, fakeServer, noConnection } from '@/core/fakes';
import { ask } from '@/design/controls/alert';
import { giveUp } from './givingUp';
import { sendLeftovers, unsentOf } from './leftovers';

/**
 * Vitest lifts `vi.mock` above the imports, so the disk that its factory uses has to be hoisted
 * too.
 */
const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => ({ files: disk.files }));
vi.mock('@/platform/zembNative', () => ({ ZembNative: {} }));
// Answers no by default, so no test goes on to `deletePost`.
vi.mock('@/design/controls/alert', () => ({ ask: vi.fn(async () => false) }));

test('the server hears of what was given up once there is a connection', async () => {
  fakeBrowser();
  changeAccount('mona');
  const server = fakeServer({ 'DELETE /api/mobile/posts': noConnection });
  await giveUp('mona', 'key-1', 'Regretted');
  expect(await unsentOf('mona', 'given-up')).toMatchObject([{ key: 'key-1', draft: 'Regretted' }]);
  server.answers['DELETE /api/mobile/posts'] = { body: {} };
  await sendLeftovers('mona');
  // Two calls with one key: the try that failed, then the one from `sendLeftovers`.
  expect(server.calls.map(({ path }) => path)).toEqual(Array(2).fill('/api/mobile/posts?key=key-1'));
  expect([...disk.held.keys()]).toEqual([]);
});

test('whoever throws away a draft that they had reused is asked about the post that is out, in its words', async () => {
  fakeBrowser();
  changeAccount('mona');
  fakeServer({ 'DELETE /api/mobile/posts': { body: { postId: 'one', words: 'Who joins me?' } } });
  await giveUp('mona', 'key-1', 'Back at work');
  // The server's `words` replace the draft 'Back at work', and `paragraphs` puts a blank line
  // before the question.
  expect(ask).toHaveBeenCalledWith(
    expect.objectContaining({ message: expect.stringMatching(/^Who joins me\?\n\nIt had/) }),
  );
});
