/*
 * Runs sendClosedOver with the real draft storage on an in-memory disk, with the outbox and the
 * alert mocked. The tests lay down drafts for the account mona, run the pass, then check what
 * reached enqueue, what the writer was told and which drafts are left. A draft saved with `shared`
 * counts as sent by its writer, while one without it is touched only when the thread it continues
 * is gone.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { enqueue, flush } from '@/android/offline/outbox';
import { changeAccount } from '@/core/account';
import { fakeBrowser, fakeServer } from '@/core/fakes';
import { alert } from '@/design/controls/alert';
import { keptDrafts, savePhotoDraft, takeFolder } from '../draft/keptDraft';
import { emptyDraft } from '../draft/postDraft';
import type { SentPost } from '../draft/postRequest';
import { sendClosedOver } from './closedOver';

/**
 * Vitest lifts vi.mock above the imports, so the disk its factory hands out must exist earlier
 * still. An ordinary import would come too late, hence the dynamic one inside vi.hoisted.
 */
const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => ({ files: disk.files }));
vi.mock('@/platform/zembNative', () => ({ ZembNative: {} }));
vi.mock('@/android/offline/outbox', () => ({
  enqueue: vi.fn(),
  flush: vi.fn(),
  // With nothing queued yet, each post has to pass mayWait and enqueue before its draft is
  // removed.
  isQueued: () => false,
}));
vi.mock('@/design/controls/alert', () => ({ alert: vi.fn() }));

const path = '/api/mobile/posts';
const asked = (body: string) => ({ path, body: { body } as SentPost, preview: body }) as const;
const keep = (name: string, body: string) =>
  savePhotoDraft('mona', emptyDraft('thought', { tried: 1, body }), new Map(), { name, shared: asked(body) });
const left = async () => (await keptDrafts('mona')).map(({ body }) => body);

beforeEach(() => {
  fakeBrowser();
  // One disk serves all the tests, so drafts left by one would be picked up by the next.
  disk.held.clear();
  vi.clearAllMocks();
  changeAccount('mona');
});

test('a post that the outbox has no room for stays where it is, and the next one goes out', async () => {
  await keep('thought-draft', 'Large');
  await keep('thought-draft-2', 'Small');
  // Only the first call rejects. The error leaves moveToOutbox before removePhotoDraft, so Large
  // keeps its draft, and the loop swallows it and goes on to Small.
  vi.mocked(enqueue).mockRejectedValueOnce(new Error('The disk is full.'));
  await sendClosedOver('mona');
  expect(vi.mocked(enqueue).mock.calls.map(([, { preview }]) => preview)).toEqual(['Large', 'Small']);
  expect(await left()).toEqual(['Large']);
  expect(flush).toHaveBeenCalledOnce();
});

test('photos that were up when the app was closed do not go up again', async () => {
  disk.held.set('picked.jpg', 'pixels');
  const draft = emptyDraft('photo', { tried: 1, photos: [{ uri: 'picked.jpg' }] });
  const uploads = new Map([['picked.jpg', '/uploads/1.webp']]);
  await savePhotoDraft('mona', draft, uploads, { name: 'photo-draft', shared: asked('Album') });
  await sendClosedOver('mona');
  const [[, { photos }, , up]] = vi.mocked(enqueue).mock.calls;
  // The key is read from the queued post, because an upload helps only if it is filed under the
  // address that post uses for its photo.
  expect(up).toEqual([[photos?.[0].uri, '/uploads/1.webp']]);
});

test('what an earlier version of the app was closed over goes out as well', async () => {
  const record = {
    startedAt: Date.now(),
    draft: { ...emptyDraft('thought', { body: 'Older' }), tried: true },
    uploads: {},
    shared: asked('Older'),
  };
  // Written by hand to get the older shape: `tried` is true instead of a number, and there is no
  // `more`.
  disk.held.set('file:/documents/zemb-offline/mona/thought-draft/draft.json', JSON.stringify(record));
  await sendClosedOver('mona');
  const { key } = record.draft;
  expect(vi.mocked(enqueue).mock.calls.map(([, post]) => post)).toMatchObject([
    { id: key, preview: 'Older' },
  ]);
  expect(await left()).toEqual([]);
});

test('of a thread that the app was closed over its writer hears what is missing; without an answer it waits', async () => {
  // Three has no `tried`, so it counts as missing without the server being asked. The keys equal
  // the bodies, which lets the fake answer tell the parts apart by the end of the path.
  const [first, second, third] = ['One', 'Two', 'Three'].map((body) =>
    emptyDraft('thought', { key: body, body, ...(body !== 'Three' && { tried: 1 }) }),
  );
  await savePhotoDraft('mona', first, new Map(), {
    name: 'thought-draft',
    more: [second, third],
    shared: asked('One'),
  });
  // With no answer for the sent posts, the request fails before anything is saved or told, so the
  // draft stays shared for the next pass.
  const server = fakeServer({});
  await sendClosedOver('mona');
  expect(alert).not.toHaveBeenCalled();

  server.answers['GET /api/mobile/sent'] = ({ path }) => ({
    body: path.endsWith('One') ? { hasArrived: true, answer: { postId: 'one' } } : { hasArrived: false },
  });
  await sendClosedOver('mona');
  // The pass before saved the rest without `shared`, so this one finds nothing to settle and the
  // alert comes once.
  await sendClosedOver('mona');
  expect(vi.mocked(alert).mock.calls).toEqual([
    ['Could not post', 'Two\n\nThree\n\nIt is saved. Open Zemba to try again.'],
  ]);
  expect(await left()).toEqual(['Two', 'Three']);
});

test('a part of a thread that was changed since it came through is left for its writer to share', async () => {
  const first = emptyDraft('thought', { body: 'For a few', audience: 'inner_circle', tried: 2 });
  const more = [emptyDraft('thought', { body: 'Next' })];
  await savePhotoDraft('mona', first, new Map(), { name: 'thought-draft', more, shared: asked('For a few') });
  // Try 1 arrived but the draft is at try 2. As 1 < 2, the part gets no postId and stays with its
  // writer.
  const arrival = { hasArrived: true, answer: { postId: 'for-all' }, tried: 1 };
  fakeServer({ 'GET /api/mobile/sent': { body: arrival } });
  await sendClosedOver('mona');
  expect(await left()).toEqual(['For a few', 'Next']);
});

test('what was to continue a deleted thread is found by the composer of its kind', async () => {
  // Only the thread `there` exists. For continues-there-2 the pass asks for `there-2`, then drops
  // the number and finds `there`, so that draft stays put.
  fakeServer({ [`GET ${path}/there`]: { body: {} } });
  await savePhotoDraft('mona', emptyDraft('photo', { body: 'Alone' }), new Map(), { name: 'continues-gone' });
  await savePhotoDraft('mona', emptyDraft('photo', { body: 'More' }), new Map(), {
    name: 'continues-there-2',
  });
  await sendClosedOver('mona');
  const folders = disk.files.list('file:/documents/zemb-offline/mona/').map((uri) => uri.split('/').at(-2));
  expect(folders.sort()).toEqual(['continues-there-2', 'photo-draft']);
  expect(await keptDrafts('mona')).toContainEqual(
    expect.objectContaining({ body: 'Alone', audience: 'lock' }),
  );
});

test('a composer that opens while the app asks for lost threads finds its draft', async () => {
  const server = fakeServer({ [`GET ${path}/there`]: 'silence' });
  const name = 'continues-there';
  await savePhotoDraft('mona', emptyDraft('photo', { body: 'More' }), new Map(), { name });
  void sendClosedOver('mona');
  // The pass now hangs on its question and has not yet held the folder, which is why the composer
  // still gets it under the same name.
  await vi.waitFor(() => expect(server.calls).toHaveLength(1));
  expect(await takeFolder('mona', name, true)).toMatchObject({ name });
});
