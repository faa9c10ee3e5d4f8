/*
 * Drives `createRemoteSource` with a fake server, fake time and files held in a map. The tests
 * open, reload, leave and reopen sources, cut the connection and change the account, then look at
 * what the store shows. Sources of one path share the remembered answers, whose keys carry the
 * account's generation, so each test begins with a change of account. The map of files is not
 * emptied between tests, so what one of them writes is still there for the next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { setOffline } from '@/core/connection';
import { fakeBrowser, fakeServer, noConnection } from '@/core/fakes';
import { COMPOSE_TERMS, fetchTermsAhead } from '@/core/posting/composeTerms';
import { readCache, saveCache } from './offlineCache';
import { createRemoteSource, keepAnswer } from './remoteSource';

/**
 * `vi.mock` is moved above the imports, so the map that its factory uses has to be hoisted too.
 */
const stored = vi.hoisted(() => new Map<string, string>());
vi.mock('@/platform/storage/files', () => ({
  files: {
    documents: 'docs/',
    makeFolder: () => {},
    exists: (uri: string) => stored.has(uri),
    readText: async (uri: string) => stored.get(uri),
    write: async (uri: string, text: string) => void stored.set(uri, text),
    remove: (uri: string) => stored.delete(uri),
  },
}));

beforeEach(() => {
  vi.useFakeTimers();
  fakeBrowser();
  changeAccount('mona');
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
/**
 * Ten seconds of fake time outlast the delays set in these tests, and the promises waiting on them
 * get to run.
 */
const settle = () => vi.advanceTimersByTimeAsync(10_000);

test('the newest call wins, and the next screen starts with its answer', async () => {
  let count = 0;
  fakeServer({ 'GET /api/list': () => ({ body: ++count }) });
  // The first answer takes 300 ms to transform and the second 100, so the older call ends last and
  // must not replace the 2 with its 1.
  const waits = [300, 100];
  const slow = (answer: number) =>
    new Promise<number>((resolve) => setTimeout(resolve, waits.shift() ?? 0, answer));
  const first = createRemoteSource('/api/list', slow);
  first.open();
  void first.reload();
  await settle();
  expect(first.store.get()).toMatchObject({ data: 2, loading: false, error: null });

  const second = createRemoteSource('/api/list', slow);
  // Not opened yet, so this can only be the remembered answer; opening then asks the server a
  // third time.
  expect(second.store.get()).toMatchObject({ data: 2, loading: false });
  second.open();
  await settle();
  expect(second.store.get().data).toBe(3);
});

test('what a left screen was still changing shows where it is open again', async () => {
  const server = fakeServer({ 'GET /api/me': { body: 'public' } });
  const left = createRemoteSource('/api/me');
  // Opens and closes at once, which marks the source as left and drops its call.
  left.open()();
  const shown = createRemoteSource('/api/me');
  shown.open();
  await settle();
  server.answers['GET /api/me'] = { body: 'private' };
  // The load of a left source tells its key to the others before it sends its own request. `shown`
  // has the same key and refreshes itself, though nobody asked it to.
  void left.reload();
  await settle();
  expect(shown.store.get().data).toBe('private');
});

test('nothing passes from one account to the next, late answers included', async () => {
  fakeServer({ 'GET /api/me': { body: 'mona' } });
  const old = createRemoteSource('/api/me', async (name: string) => {
    // The account changes between the answer and the end of its transform. The key made when the
    // load began then differs from the current one, and the answer is neither shown nor
    // remembered.
    changeAccount('omar');
    return name;
  });
  old.open();
  await settle();
  expect(old.store.get().data).toBeNull();
  expect(createRemoteSource('/api/me').store.get()).toMatchObject({ data: null, loading: true });
});

test('the offline copy serves without a connection, not for a refusal, and for a week', async () => {
  const copy = { userId: 'mona', name: 'feed' };
  await saveCache('mona', 'feed', ['kept']);
  const server = fakeServer({ 'GET /api/feed': noConnection });
  const open = async () => {
    const source = createRemoteSource('/api/feed', undefined, copy);
    source.open();
    await settle();
    return source.store.get();
  };
  expect(await open()).toMatchObject({ data: ['kept'], error: null, loading: false });
  // `showFailure` showed the copy without remembering it, so the next source starts empty again. A
  // refusal does not count as a missing connection, and the error is shown although the copy still
  // lies there.
  server.answers['GET /api/feed'] = { status: 404, body: { error: 'Gone.' } };
  expect(await open()).toMatchObject({ data: null, error: 'Gone.', errorDetail: 'HTTP 404 · Gone.' });
  // Eight days exceed the `LIFETIME` of seven, so the next reading of the copy finds it too old
  // and deletes its file.
  vi.setSystemTime(Date.now() + 8 * 24 * 3600 * 1000);
  expect(await readCache('mona', 'feed')).toBeNull();
  // Holds only while no test before this one leaves a file: those above pass no offline copy,
  // while later ones do write some.
  expect(stored.size).toBe(0);
});

test('on a line that hangs the last terms let somebody post at once, until newer ones come', async () => {
  const terms = (photo_posts: boolean) => ({ features: { photo_posts } });
  await saveCache('mona', 'compose', terms(true));
  const server = fakeServer({ [`GET ${COMPOSE_TERMS}`]: 'silence' });
  expect(await fetchTermsAhead('mona')).toEqual({ photo_posts: true });
  const composer = createRemoteSource(COMPOSE_TERMS);
  // The source has not been opened, so these terms come from memory and nobody has to wait for the
  // line that hangs.
  expect(composer.store.get()).toMatchObject({ data: terms(true), loading: false });
  server.answers[`GET ${COMPOSE_TERMS}`] = { body: terms(false) };
  composer.open();
  await settle();
  expect(composer.store.get().data).toEqual(terms(false));
});

test('what came from the copy, or failed to be refreshed, is read anew once there is a connection', async () => {
  await saveCache('mona', 'list', ['kept']);
  const server = fakeServer({ 'GET /api/list': noConnection });
  const source = createRemoteSource('/api/list', undefined, { userId: 'mona', name: 'list' });
  const close = source.open();
  await settle();
  expect(source.store.get().data).toEqual(['kept']);
  server.answers['GET /api/list'] = { body: ['fresh'] };
  // The failed request has set `behind`, though a copy is shown and there is no error. That is
  // what makes the listener refresh once the connection is back.
  setOffline(false);
  await settle();
  expect(source.store.get().data).toEqual(['fresh']);

  server.answers['GET /api/list'] = noConnection;
  const askedAt = Date.now();
  void source.refresh();
  await settle();
  // Or an evening's "now" would stand there in the morning.
  expect(source.store.get().fetchedAt).toBeGreaterThanOrEqual(askedAt);
  server.answers['GET /api/list'] = { body: ['newer'] };
  setOffline(false);
  await settle();
  expect(source.store.get().data).toEqual(['newer']);
  const before = server.calls.length;

  // Another call gets no answer, and changes the list all the same, while a reading of before is on its way.
  void source.refresh();
  // The reading has to reach the server before the list changes, or it would simply bring the
  // changed one.
  await vi.waitFor(() => expect(server.calls).toHaveLength(before + 1));
  server.answers['GET /api/list'] = { body: ['changed'] };
  // The reading under way had cleared `behind` when it began; this sets it again. Its answer
  // therefore does not settle the matter, and word of a connection starts another reading, which
  // brings "changed".
  setOffline(true);
  await settle();
  expect(source.store.get().data).toEqual(['changed']);
  close();
});

test('a quiet reading that overtakes the first one tells why there is nothing to show', async () => {
  fakeServer({ 'GET /api/list': { status: 404, body: { error: 'Gone.' } } });
  const source = createRemoteSource('/api/list');
  source.open();
  // This call makes the first one outdated, so the failure of that is no longer shown. As there is
  // no data yet, the quiet call reports its own.
  void source.refresh();
  await settle();
  expect(source.store.get()).toMatchObject({ data: null, error: 'Gone.', loading: false });
});

test('what is gone is not shown on from memory, by this screen or the next', async () => {
  const server = fakeServer({ 'GET /api/post': { body: 'Hello' } });
  const source = createRemoteSource('/api/post');
  source.open();
  await settle();
  server.answers['GET /api/post'] = { status: 404, body: { error: 'It is gone.', code: 'GONE' } };
  void source.refresh();
  await settle();
  // After other failures a quiet call leaves the shown answer in place. Here the data is set to
  // null first, and that also lets the error through.
  expect(source.store.get()).toMatchObject({ data: null, error: 'It is gone.', loading: false });
  expect(createRemoteSource('/api/post').store.get().data).toBeNull();
});

test('sixty answers are remembered, the oldest goes first', () => {
  fakeServer({});
  const generation = changeAccount('mona');
  // `keepAnswer` takes the finished key, so it is put together here as `keyOf` does it, from
  // generation and path.
  for (let i = 0; i < 60; i += 1) keepAnswer(`${generation}:/${i}`, i);
  // Setting a path again makes it the newest. The 61st path then pushes out `/1`, by now the
  // oldest, and not `/0`.
  keepAnswer(`${generation}:/0`, 'again');
  keepAnswer(`${generation}:/60`, 60);
  const shown = (path: string) => createRemoteSource(path).store.get().data;
  expect([shown('/0'), shown('/1'), shown('/2')]).toEqual(['again', null, 2]);
});
