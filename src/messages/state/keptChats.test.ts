/*
 * Runs the freshening of kept chats against a fake disk and a fake server, with the offline cache
 * between them as it really is. A test first puts pages on the disk for the account `mona`, then
 * lets a reading of the list compare them with what the server says, and looks at what is left and
 * which requests went out. The last two tests go through `followKeptChats`, where connection, news
 * and timers decide when a reading begins.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { readCache, saveCache } from '@/core/data/offlineCache';
import { createRemoteSource } from '@/core/data/remoteSource';
import { fakeBrowser, fakeServer } from '@/core/fakes';
import { KEPT_LIST } from './deleteConversation';
import { createFreshening, followKeptChats } from './keptChats';
import type { ChatThread } from './records';

/**
 * Mock factories run before the imports of this module, so what they use has to be hoisted with
 * them.
 */
const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => ({ files: disk.files }));
/**
 * Holds the listener that `followKeptChats` hands over, so that a test can play news by calling
 * `tell`.
 */
const news = vi.hoisted(() => ({ tell: () => {} }));
vi.mock('@/core/news/news', () => ({
  onNews(_kind: string, listener: () => void) {
    news.tell = listener;
    return () => {};
  },
}));

const LIST = '/api/mobile/messages';
const at = (id: string) => `${LIST}/${id}`;
const signal = new AbortController().signal;
const message = (id: string, senderId = 'omar') => ({ id, senderId, body: id });

/**
 * Keeps a page with a pinned message and one message of a member who has left, and the keys beside
 * it. The keys have no `thread`, by which `freshen` passes them over.
 */
async function keep(id: string, thread: object = {}) {
  const messages = [message('one'), message('two'), message('three', 'leaver')];
  const held = { changes: 1, historyClearedAt: null, pinnedMessage: message('two'), messages, ...thread };
  await saveCache('mona', at(id), { thread: held });
  await saveCache('mona', `${at(id)}/keys`, { members: [] });
}
const kept = async (id: string) => (await readCache<ChatThread>('mona', at(id)))?.thread;

// The account must be signed in: without its scope a reading stops before it saves the list or
// touches a page.
beforeEach(() => {
  disk.held.clear();
  changeAccount('mona');
});

test('what was hidden, cleared or unsent elsewhere goes from the kept chats, as deleted accounts do, and the rest stays', async () => {
  for (const id of ['same', 'hidden', 'changed']) await keep(id);
  await keep('cleared', { historyClearedAt: '2026' });
  await keep('begun', { messages: [] });
  const threads = [
    { id: 'same', changes: 1 },
    { id: 'changed', changes: 2 },
    { id: 'cleared', changes: 1, historyClearedAt: '2027' },
  ];
  // It replaces the kept `two`, which is also the pinned one, so the pin has to go. `memberIds`
  // lacks `leaver`, so `three` goes as well.
  const unsent = { ...message('two'), body: '', isUnsent: true };
  const server = fakeServer({
    [`GET ${LIST}`]: () => ({ body: { threads } }),
    [`GET ${at('changed')}/changes`]: { body: { messages: [unsent], memberIds: ['mona', 'omar'] } },
  });
  const freshen = createFreshening('mona');
  await freshen(signal);
  expect((await kept('same'))?.messages).toHaveLength(3);
  expect([await kept('hidden'), await kept('cleared')]).toEqual([undefined, undefined]);
  expect(await readCache('mona', `${at('hidden')}/keys`)).toBeNull();
  // `begun` is missing from the list just as `hidden` is, but it has no messages yet and therefore
  // stays, with its keys.
  for (const id of ['same', 'begun']) expect(await readCache('mona', `${at(id)}/keys`)).not.toBeNull();
  expect(await kept('changed')).toMatchObject({
    changes: 2,
    pinnedMessage: null,
    messages: [message('one'), unsent],
  });
  expect(await readCache('mona', KEPT_LIST)).toEqual({ threads });

  // Only what the list says anew is looked at again.
  await freshen(signal);
  // The second reading asks for the list alone: each state equals the one remembered from the
  // first, such as `2 undefined` for `changed`.
  expect(server.calls.map(({ path }) => path)).toEqual([LIST, `${at('changed')}/changes?since=1`, LIST]);
});

test('a device that keeps no chats asks nothing', async () => {
  const server = fakeServer({});
  await createFreshening('mona')(signal);
  expect(server.calls).toEqual([]);
});

test('the list of the last visit is at hand on a line that hangs', async () => {
  fakeBrowser();
  // The server never answers here, so what the store shows can have come from the disk alone.
  fakeServer({ [`GET ${LIST}`]: 'silence' });
  await saveCache('mona', KEPT_LIST, { threads: [] });
  const stop = followKeptChats('mona');
  await expect.poll(() => createRemoteSource(LIST).store.get().data).toEqual({ threads: [] });
  stop();
  vi.unstubAllGlobals();
});

test('a busy group has the long list of chats come once a minute, and not with each message', async () => {
  vi.useFakeTimers();
  fakeBrowser();
  await keep('busy');
  const server = fakeServer({ [`GET ${LIST}`]: { body: { threads: [{ id: 'busy', changes: 1 }] } } });
  const stop = followKeptChats('mona');
  // News comes every 3 s for 120 s. If the first reading ends at 1.5 s, news at 3 s waits 58.5 s,
  // and all later news aims at the same 61.5 s. A third reading would be due at 121.5 s, after the
  // stop.
  for (let message = 0; message < 40; message++) {
    await vi.advanceTimersByTimeAsync(3000);
    news.tell();
  }
  stop();
  // Long enough for a reading that `stop` had failed to call off to show up in the count.
  await vi.advanceTimersByTimeAsync(120_000);
  vi.useRealTimers();
  vi.unstubAllGlobals();
  expect(server.calls).toHaveLength(2);
});
