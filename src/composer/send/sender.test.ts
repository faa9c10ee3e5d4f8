import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { changeAccount } from '@/core/api';
import { fakeBrowser, fakeServer, noConnection } from '@/core/fakes';
import { postingStatus } from '@/core/posting/postingStatus';
import { alert, ask } from '@/design/controls/alert';
import { readPhotoDraft } from '../draft/photoDraft';
import type { PostDraft } from '../draft/postDraft';
import { createComposer } from '../screen/composerStore';
import type { Terms } from '../screen/offers';
import { createDraftKeeper } from './draftKeeper';
import { createSender } from './sender';

const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
const uploaded = vi.hoisted(() =>
  vi.fn(async (file: string | { uri: string }) => `/uploads/${JSON.stringify(file).length}`),
);
vi.mock('@/platform/storage/files', () => ({ files: disk.files }));
vi.mock('@/core/uploads', () => ({ uploadImage: uploaded, uploadVoice: uploaded, uploadVideo: uploaded }));
vi.mock('@/core/audio/sounds', () => ({ playPostShared() {} }));
vi.mock('@/android/offline/outbox', () => ({}));
vi.mock('@/design/controls/alert', () => ({ alert: vi.fn(), ask: vi.fn(async () => false) }));

const POSTS = 'POST /api/mobile/posts';
const REFUSED = { status: 422, body: { error: 'No.' } };
const terms: Terms = {
  config: {
    features: { photo_posts: true, voice_notes: true },
    limits: { text: 100, photo: 100 },
    audience: { isPrivate: false, isAdmin: false, primes: false },
  },
  flags: { integrated_threads: true },
  continues: undefined,
};
const photos = [{ uri: 'sea.jpg' }];
const video = { uri: 'clip.mp4', still: 'still.jpg', durationMs: 900, width: 4, height: 3 };

let server: ReturnType<typeof fakeServer>;

async function openComposer(kind: string, fields: Partial<PostDraft> = {}) {
  const composer = createComposer({ userId: 'mona', kind, seed: null });
  const keeper = createDraftKeeper(composer);
  const goBack = vi.fn(() => close());
  const sender = createSender(composer, keeper, goBack);
  const endings = [keeper.open(), sender.open()];
  function close() {
    for (const end of endings) end?.();
  }
  // In line behind the composer's own reading.
  await readPhotoDraft('mona');
  composer.change(composer.store.get().parts[0].key, fields);
  return {
    state: composer.store.get,
    keeper,
    goBack,
    close,
    send: () => sender.send(terms, (english) => english),
  };
}

beforeEach(() => {
  fakeBrowser();
  disk.held.clear();
  disk.held.set('sea.jpg', 'pixels');
  changeAccount('mona');
  server = fakeServer({ [POSTS]: { body: { postId: 'one' } } });
});
afterEach(() => {
  vi.clearAllMocks();
  vi.unstubAllGlobals();
});

test('a second tap sends nothing', async () => {
  const { send, goBack } = await openComposer('photo', { photos });
  await Promise.all([send(), send()]);
  await send();
  expect(server.paths()).toEqual([POSTS]);
  expect(goBack).toHaveBeenCalledOnce();
});

test('a refused thread is told back with all of its words', async () => {
  server.answers[`${POSTS}/thread`] = REFUSED;
  await (await openComposer('thought', { body: 'One', followUps: [' Two ', '', 'Three'] })).send();
  expect(alert).toHaveBeenCalledWith('Could not post', 'No.\n\nOne\n\nTwo\n\nThree');
});

test.each<[string, string, Partial<PostDraft>]>([
  ['a photo that cannot be kept', 'photo', { photos: [{ uri: 'unreadable.jpg' }] }],
  ['a video', 'photo', { video }],
  ['a recording', 'voice', { voice: { uri: 'take.m4a', durationMs: 900 } }],
])('%s stays on the screen after a refusal, and is not uploaded again', async (_name, kind, fields) => {
  const { send, goBack, state } = await openComposer(kind, fields);
  server.answers[POSTS] = REFUSED;
  await send();
  expect(state()).toMatchObject({ error: 'No.', busy: false });
  expect(goBack).not.toHaveBeenCalled();

  uploaded.mockClear();
  server.answers[POSTS] = { body: { postId: 'one' } };
  await send();
  expect(uploaded).not.toHaveBeenCalled();
  expect(server.calls[1].body).toEqual(server.calls[0].body);
  expect(goBack).toHaveBeenCalledOnce();
});

test('a video is not offered to the outbox, which cannot keep one', async () => {
  server.answers[POSTS] = noConnection;
  await (await openComposer('photo', { video })).send();
  expect(ask).not.toHaveBeenCalled();
});

test('a composer that opens during a background send leaves that post alone', async () => {
  server.answers[POSTS] = 'silence';
  const first = await openComposer('photo', { photos, body: 'On its way' });
  const sending = first.send();
  await vi.waitFor(() => expect(server.calls).toHaveLength(1));

  const second = await openComposer('photo');
  expect(second.state().parts[0].photos).toEqual([]);
  second.keeper.dropDraft();
  expect((await readPhotoDraft('mona'))?.draft.body).toBe('On its way');

  changeAccount('sami');
  await sending;
  expect(postingStatus.state().kind).toBe('hidden');
  expect(alert).not.toHaveBeenCalled();
});

test('closing the screen ends a send that it waits for, without a word', async () => {
  server.answers[POSTS] = 'silence';
  const { send, close, goBack } = await openComposer('photo', { video });
  const sending = send();
  await vi.waitFor(() => expect(server.calls).toHaveLength(1));
  close();
  await sending;
  expect(postingStatus.state().kind).toBe('hidden');
  expect(goBack).not.toHaveBeenCalled();
});
