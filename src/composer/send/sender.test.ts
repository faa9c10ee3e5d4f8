/*
 * Runs the composer's store, its draft keeper and its sender together, against a fake server and a
 * fake disk, and checks what a send leaves behind on the screen, in the drafts, in the outbox and
 * on the server. openComposer builds the three around one composer, and a test then sends and
 * reads the result. The disk, the current account, the mocks and the status pill are shared
 * between tests, so each test starts on a reset disk and account, and what it opened is closed
 * after it. Dialogs, uploads and the outbox are mocks, and their default answers decide which way
 * a failed send goes.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { discard, enqueue } from '@/android/offline/outbox';
import { changeAccount } from '@/core/account';
import { fakeBrowser, fakeServer, noConnection } from '@/core/fakes';
import { OUT_ALREADY } from '@/core/outgoing/key';
import { onPosted } from '@/core/posting/postEvents';
import { postingStatus } from '@/core/posting/postingStatus';
import { alert, ask, choose } from '@/design/controls/alert';
import { type PhotoDraft, readPhotoDraft, savePhotoDraft } from '../draft/keptDraft';
import { emptyDraft, type PostDraft } from '../draft/postDraft';
import type { SentPost } from '../draft/postRequest';
import { draftsRead } from '../draft/savedDrafts';
import { createComposer } from '../screen/composerStore';
import type { Terms } from '../screen/offers';
import { createSender } from './sender';
import { createUnsentPost } from './unsentPost';

/**
 * Vitest lifts the vi.mock calls above the imports, so what their factories use has to be hoisted
 * as well. A plain import would not be ready yet, hence the import inside.
 */
const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
/**
 * The path depends on nothing but the length of the serialised file, so uploading the same file
 * again gives the same path and two request bodies can be compared. The string 'sea.jpg' has 9
 * characters with its quotes and becomes /uploads/9; as { uri: 'sea.jpg' } it becomes /uploads/17.
 */
const uploaded = vi.hoisted(() =>
  vi.fn(async (file: string | { uri: string }) => `/uploads/${JSON.stringify(file).length}`),
);
vi.mock('@/platform/storage/files', () => ({ files: disk.files }));
// One mock stands behind all three kinds, so a single check on it covers photos, recordings and
// videos.
vi.mock('@/core/uploads', () => ({ uploadImage: uploaded, uploadVoice: uploaded, uploadVideo: uploaded }));
vi.mock('@/platform/zembNative', () => ({ ZembNative: {} }));
vi.mock('@/core/audio/sounds', () => ({ playPostShared() {} }));
// Nothing really waits in this outbox. Tests look at the calls to enqueue and discard instead.
vi.mock('@/android/offline/outbox', () => ({
  enqueue: vi.fn(),
  discard: vi.fn(),
  flush: vi.fn(),
  isQueued: () => false,
}));
// By default ask is answered with no and choose with nothing. A test in which the writer agrees
// has to give that answer itself, for one call.
vi.mock('@/design/controls/alert', () => ({
  alert: vi.fn(),
  ask: vi.fn(async () => false),
  choose: vi.fn(),
}));

/**
 * The method and path form the key under which the fake server looks up its answer. A thread goes
 * to the same key with /thread after it.
 */
const POSTS = 'POST /api/mobile/posts';
const REFUSED = { status: 422, body: { error: 'No.' } };
const DRAFTS = 'file:/documents/zemb-offline/mona/';
/**
 * Everything is switched on and nothing is continued. Tests for a post in a thread spread this and
 * set continues, which has to match the thread that their composer was opened with.
 */
const terms: Terms = {
  config: {
    features: { photo_posts: true, voice_notes: true, place_checkin: true, listening_to: true },
    limits: { text: 100, photo: 100 },
    audience: { isPrivate: false, isAdmin: false, primes: false },
  },
  flags: { integrated_threads: true },
  continues: undefined,
};
/**
 * beforeEach puts sea.jpg on the fake disk, so this photo can be copied into a draft. The files of
 * the video below are not put there.
 */
const photos = [{ uri: 'sea.jpg' }];
const video = { uri: 'clip.mp4', still: 'still.jpg', durationMs: 900, width: 4, height: 3 };

let server: ReturnType<typeof fakeServer>;
const closings: (() => void)[] = [];

/**
 * Opens a composer as its screen does: the draft keeper first, then the sender. The fields go in
 * only once the keeper is keeping, so they land on top of whatever was restored. Changes that come
 * sooner are a case of their own and are made without this helper.
 */
async function openComposer(kind: string, fields: Partial<PostDraft> = {}, continues?: string) {
  const composer = createComposer({ userId: 'mona', kind, continues, seed: null });
  const unsent = createUnsentPost(composer);
  // Going back closes the screen, as it would in the app. The sender marks itself as left before
  // it calls this, so the close does not abort a send that goes on in the background.
  const goBack = vi.fn(() => close());
  const sender = createSender(composer, unsent, goBack);
  const endings = [unsent.open(), sender.open()];
  function close() {
    for (const end of endings) end?.();
  }
  closings.push(close);
  await vi.waitFor(() => expect(unsent.isKeeping()).toBe(true));
  // The part is looked up by the key it has now, while the fields may bring another one. That is
  // how a test opens a saved draft under its old key.
  composer.change(composer.store.get().parts[0].key, fields);
  return {
    state: composer.store.get,
    change: composer.change,
    unsent,
    goBack,
    close,
    // A function, because the composer lets go of its thread when that turns out to be gone. A
    // value copied at the opening would still name it.
    continues: () => composer.continues,
    send: (given = terms) => sender.send(given),
  };
}

// The account has to be the composer's user: without a scope for that user, send returns before it
// does anything. The server accepts a single post unless a test replaces the answer.
beforeEach(() => {
  fakeBrowser();
  disk.held.clear();
  disk.held.set('sea.jpg', 'pixels');
  changeAccount('mona');
  server = fakeServer({ [POSTS]: { body: { postId: 'one' } } });
});
afterEach(async () => {
  // splice empties the list while handing it over, so no closing runs again after the next test. A
  // composer that went back by itself is closed a second time here, which the sender takes without
  // effect.
  for (const close of closings.splice(0)) close();
  // Their drafts are let go once they are written.
  await readPhotoDraft('mona');
  // This forgets the recorded calls but leaves the default answers from the mock factories in
  // place.
  vi.clearAllMocks();
  vi.unstubAllGlobals();
});

// Only the first read of each opening fails, which is the one of the older draft. The first
// composer therefore writes to photo-draft-2, the second finds its words there, and the third,
// with reading restored, gets the older draft unharmed.
test('a draft that the device cannot read is not written over, nor in the way of the next one', async () => {
  await savePhotoDraft('mona', emptyDraft('photo', { body: 'Older' }), new Map());
  const read = vi.spyOn(disk.files, 'readText');
  const openOnce = async (fields?: Partial<PostDraft>) => {
    read.mockRejectedValueOnce(new Error('Busy'));
    const { state, close } = await openComposer('photo', fields);
    const { body } = state().parts[0];
    close();
    await vi.waitFor(() => expect(disk.held.get(`${DRAFTS}photo-draft-2/draft.json`)).toContain('Newer'));
    return body;
  };
  await openOnce({ body: 'Newer' });
  expect(await openOnce()).toBe('Newer');
  read.mockRestore();
  expect((await openComposer('photo')).state().parts[0].body).toBe('Older');
});

// send sets busy before its first await, so the second call of the pair already meets it. The
// third comes after the screen was left, and busy is not taken back then.
test('a second tap sends nothing', async () => {
  const { send, goBack } = await openComposer('photo', { photos });
  await Promise.all([send(), send()]);
  await send();
  expect(server.paths()).toEqual([POSTS]);
  expect(goBack).toHaveBeenCalledOnce();
});

// A thought leaves the screen at once, so its refusal has to be told in an alert. The words are
// trimmed and the empty follow-up is dropped: ' Two ', '' and 'Three' after 'One' become three
// paragraphs.
test('a refused thread is told back with all of its words, and lies whole in the saved drafts', async () => {
  server.answers[`${POSTS}/thread`] = REFUSED;
  const { send, state } = await openComposer('thought', { body: 'One', followUps: [' Two ', '', 'Three'] });
  await send();
  const words = 'One\n\nTwo\n\nThree';
  expect(alert).toHaveBeenCalledWith('Could not post', `No.\n\n${words}\n\nIt is in your saved drafts.`);
  const [{ key }] = state().parts;
  expect(await draftsRead('mona')).toMatchObject([{ text: words, part: { key, body: 'One' } }]);

  // Sent from there it is the same post, and has no need of the draft any more.
  server.answers[POSTS] = { body: { postId: 'one' } };
  // The draft's key is also the idempotency key of the request. Opening under the same key makes
  // the server see the same post, and lets the success remove the draft.
  await (await openComposer('thought', { key, body: 'One' })).send();
  expect(server.calls.map(({ body }) => body)).toMatchObject([
    { idempotencyKey: key },
    { idempotencyKey: key },
  ]);
  expect(await draftsRead('mona')).toEqual([]);
});

// Where the words go depends on the post. A thought of its own moves to the saved drafts and the
// next composer starts empty; a part of a thread and a check-in are found again in the composer
// they were written in, so the number of saved drafts stays at one.
test('what is not to wait for a connection is where its writer finds it', async () => {
  server.answers[POSTS] = noConnection;
  await (await openComposer('thought', { body: 'Later, perhaps' })).send();
  expect(ask).toHaveBeenCalledOnce();
  expect(await draftsRead('mona')).toMatchObject([{ text: 'Later, perhaps' }]);
  expect((await openComposer('thought')).state().parts[0].body).toBe('');

  await (await openComposer('thought', { body: 'For you' }, 'root')).send({ ...terms, continues: 'root' });
  expect(await draftsRead('mona')).toHaveLength(1);
  const inThread = await openComposer('thought', {}, 'root');
  await vi.waitFor(() => expect(inThread.state().parts).toMatchObject([{ body: 'For you' }]));

  await (await openComposer('checkin', { body: 'Still here', place: 'The pier' })).send();
  const again = await openComposer('checkin');
  await vi.waitFor(() =>
    expect(again.state().parts).toMatchObject([{ body: 'Still here', place: 'The pier' }]),
  );
});

// The draft is read from inside the dialog, while the answer is still open. It must hold the words
// but no shared request, since a stored request is what the next opening hands to the outbox. The
// answer given here then leads to a second request.
test('a post about which its writer is being asked does not go out by itself', async () => {
  server.answers[POSTS] = { status: 409, body: { error: 'It is out already.', code: OUT_ALREADY } };
  let kept: PhotoDraft | null | undefined;
  vi.mocked(choose).mockImplementationOnce(async () => {
    kept = await readPhotoDraft('mona', 'thought-draft');
    server.answers[POSTS] = { body: { postId: 'one' } };
    return {};
  });
  await (await openComposer('thought', { body: 'Hello', tried: 1 })).send();
  expect(kept?.draft.body).toBe('Hello');
  expect(kept?.shared).toBeUndefined();
  expect(server.calls).toHaveLength(2);
});

// choose gives undefined here, as when the dialog is dismissed. No second request follows, and the
// words move to the saved drafts.
test('whoever does not say what becomes of a post that is out already finds their words again', async () => {
  server.answers[POSTS] = { status: 409, body: { error: 'It is out already.', code: OUT_ALREADY } };
  await (await openComposer('thought', { body: 'Hello', tried: 1 })).send();
  expect(server.calls).toHaveLength(1);
  expect(await draftsRead('mona')).toMatchObject([{ text: 'Hello' }]);
});

// Both openings use the key 'one', so they concern the same draft. Declining to wait puts it into
// the saved drafts, and agreeing the second time takes it out, because the outbox holds the post
// from then on.
test('a saved draft goes once its post waits in the outbox', async () => {
  server.answers[POSTS] = noConnection;
  await (await openComposer('thought', { key: 'one', body: 'Soon' })).send();
  expect(await draftsRead('mona')).toHaveLength(1);
  vi.mocked(ask).mockResolvedValueOnce(true);
  await (await openComposer('thought', { key: 'one', body: 'Soon' })).send();
  expect(await draftsRead('mona')).toEqual([]);
});

// The take belongs to the part that was in view when it was recorded. Moving to the first part has
// to settle it into the second before the view changes.
test('what was recorded for a part is in it after a look at another one', () => {
  const composer = createComposer({ userId: 'mona', kind: 'thought', seed: null });
  composer.addPart('voice');
  const [first, second] = composer.store.get().parts;
  const take = { uri: 'said.m4a', durationMs: 2000 };
  composer.set({ unusedTake: take });
  composer.show(first.key);
  expect(composer.store.get().parts).toMatchObject([{ voice: null }, { key: second.key, voice: take }]);
});

// The change is made before the keeper has looked at the disk. The older draft keeps its name, and
// the new words get the next free one instead of overwriting it.
test('words that are faster than an older draft leave it to the next composer', async () => {
  await savePhotoDraft('mona', emptyDraft('photo', { body: 'Older' }), new Map());
  const composer = createComposer({ userId: 'mona', kind: 'photo', seed: null });
  const unsent = createUnsentPost(composer);
  closings.push(unsent.open());
  composer.change(composer.store.get().parts[0].key, { body: 'Newer' });
  await vi.waitFor(() => expect(unsent.isKeeping()).toBe(true));
  await unsent.keepDraft();
  expect((await readPhotoDraft('mona'))?.draft.body).toBe('Older');
  expect((await readPhotoDraft('mona', 'photo-draft-2'))?.draft.body).toBe('Newer');
});

// A postId marks a part that is out already. The restored chain still contains that part, but the
// index points past it, so writing goes on where sending stopped.
test('a chain that got out in part comes back at its first unsent part', async () => {
  const [out, next] = [
    emptyDraft('thought', { body: 'Out', postId: 'one' }),
    emptyDraft('quote', { body: 'Next' }),
  ];
  await savePhotoDraft('mona', out, new Map(), { name: 'thought-draft', more: [next] });
  const { state } = await openComposer('thought');
  expect(state().parts[state().index].body).toBe('Next');
});

const sticker = { kind: 'pack', id: 'wave', label: 'Wave', locked: false };
const song = { targetType: 'track', trackId: '7', title: 'Neon Rain' } as const;
// The last column is what the dialog lists as not fitting, one entry to a line, and undefined
// means that no dialog appears. An empty poll does not count, so its follow-ups are sent; with the
// poll 'Yes' and 'No' the follow-up “Two” stays behind, and the empty one after it is not listed.
test.each<[string, Partial<PostDraft>, string | undefined]>([
  ['thought', { body: 'One', followUps: ['Two'], poll: [] }, undefined],
  ['thought', { body: 'One', sticker }, undefined],
  ['photo', { photos, body: 'The sea' }, undefined],
  ['photo', { photos, sticker }, 'Photos'],
  ['photo', { video, sticker }, 'Video'],
  ['thought', { body: 'One', followUps: ['Two', ''], poll: ['Yes', 'No'] }, '“Two”'],
  ['thought', { body: 'One', followUps: ['Two'], sticker }, '“Two”'],
  ['quote', { body: 'One', character: 'Omar', followUps: ['Two'], poll: ['Yes'] }, 'Poll\n“Two”'],
  ['listening', { selected: song, followUps: ['Two'], commentsDisabled: true }, 'Comments turned off\n“Two”'],
])('a %s of %o leaves behind: %s', async (kind, fields, behind) => {
  const { send, goBack } = await openComposer(kind, fields);
  await send();
  // The end anchor makes sure that nothing more is listed than expected. Since ask is answered
  // with no, these cases must end without a request and with the screen still open.
  if (behind) expect(vi.mocked(ask).mock.calls[0][0].message).toMatch(new RegExp(`:\n\n${behind}$`));
  else expect(ask).not.toHaveBeenCalled();
  expect(server.calls).toHaveLength(behind ? 0 : 1);
  expect(goBack).toHaveBeenCalledTimes(behind ? 0 : 1);
});

// In these three cases the sender waits on the screen: unreadable.jpg is not on the disk and so
// has no safe draft, and a video or a recording is never left to a background send. The refusal
// can therefore be shown in the composer itself.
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

  // Only uploads of the second attempt count from here. Its body must equal the first one, which
  // covers the uploaded paths as well as the key.
  uploaded.mockClear();
  const posted = vi.fn();
  closings.push(onPosted(posted));
  server.answers[POSTS] = { body: { postId: 'one' } };
  await send();
  expect(posted).toHaveBeenCalledOnce();
  expect(uploaded).not.toHaveBeenCalled();
  expect(server.calls[1].body).toEqual(server.calls[0].body);
  expect(goBack).toHaveBeenCalledOnce();
});

// Nothing waits for the keeper here, so the send starts while the draft has no name yet. The
// server stays silent to hold the request open, and the disk can be read at the moment it has gone
// out. Leaving the screen closes the keeper, as its ending is passed as goBack.
test('what is shared while its draft still looks for a place lies there before it goes out', async () => {
  const older = emptyDraft('thought', { body: 'Older', tried: 1 });
  await savePhotoDraft('mona', older, new Map(), { name: 'thought-draft' });
  server.answers[POSTS] = 'silence';
  const composer = createComposer({ userId: 'mona', kind: 'thought', seed: null });
  const unsent = createUnsentPost(composer);
  const sender = createSender(composer, unsent, unsent.open());
  composer.change(composer.store.get().parts[0].key, { body: 'At once' });
  const sending = sender.send(terms);
  await vi.waitFor(() => expect(server.paths()).toContain(POSTS));
  expect((await readPhotoDraft('mona', 'thought-draft'))?.draft.body).toBe('Older');
  expect((await readPhotoDraft('mona', 'thought-draft-2'))?.draft.body).toBe('At once');
  // Changing the account aborts the send. Without that the promise would wait for a server that
  // does not answer.
  changeAccount('sami');
  await sending;
});

// The same failure does bring up the question for a thought, so it is the video that makes the
// difference.
test('a video is not offered to the outbox, which cannot keep one', async () => {
  server.answers[POSTS] = noConnection;
  await (await openComposer('photo', { video })).send();
  expect(ask).not.toHaveBeenCalled();
});

// A fresh photo post leaves the screen and is still under way when the second composer opens. That
// one must neither show the photo nor remove its draft when it drops its own.
test('a composer that opens during a background send leaves that post alone', async () => {
  server.answers[POSTS] = 'silence';
  const first = await openComposer('photo', { photos, body: 'On its way' });
  const sending = first.send();
  await vi.waitFor(() => expect(server.calls).toHaveLength(1));

  const second = await openComposer('photo');
  expect(second.state().parts[0].photos).toEqual([]);
  second.unsent.dropDraft();
  expect((await readPhotoDraft('mona'))?.draft.body).toBe('On its way');

  // An aborted send takes its pill away and returns before any failure is told, so the new account
  // sees nothing of the old one's post.
  changeAccount('sami');
  await sending;
  expect(postingStatus.state().kind).toBe('hidden');
  expect(alert).not.toHaveBeenCalled();
});

// A post with a video keeps its screen open, so closing it aborts the request, unlike the photo
// post above. goBack is not called, because the closing came from outside the sender.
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

// The draft was stored together with its finished request. The next opening hands that request to
// the outbox, which frees the name checkin-draft for the new words.
test('a post that the app was closed over goes on by itself, and leaves the composer to the next', async () => {
  const shared = {
    path: '/api/mobile/posts',
    body: { body: 'On its way' } as SentPost,
    preview: '',
  } as const;
  const older = emptyDraft('checkin', { body: 'On its way', tried: 1 });
  await savePhotoDraft('mona', older, new Map(), { name: 'checkin-draft', shared });
  const { state, unsent } = await openComposer('checkin', { body: 'Next' });
  expect(vi.mocked(enqueue).mock.calls.map(([, { body }]) => body)).toEqual([shared.body]);
  await unsent.keepDraft();
  expect((await readPhotoDraft('mona', 'checkin-draft'))?.draft.key).toBe(state().parts[0].key);
});

// The part comes back from the outbox as a seed. It may leave the outbox only once it is written
// to the thread's draft; when the disk refuses, the outbox keeps its copy and discard must not be
// called.
test.each([true, false])(
  'a refused part goes back to its thread, and leaves the outbox if it fits there: %s',
  async (fits) => {
    const part = emptyDraft('thought', { body: 'Between us', tried: 2 });
    const writing = vi.spyOn(disk.files, 'write');
    if (!fits) writing.mockRejectedValue(new Error('The disk is full.'));
    const composer = createComposer({ userId: 'mona', kind: 'thought', continues: 'root', seed: { part } });
    const unsent = createUnsentPost(composer);
    closings.push(unsent.open());
    await unsent.whenRestored();
    writing.mockRestore();
    expect((await readPhotoDraft('mona', 'continues-root'))?.draft.key).toBe(fits ? part.key : undefined);
    expect(discard).toHaveBeenCalledTimes(fits ? 1 : 0);
  },
);

// The photo is removed in the middle of the first write, while the keeper still works from the
// list it began with. What it puts back afterwards must be the present list with the new place of
// tree.jpg, not the old list with both photos.
test('a photo that is taken out of a refused post while that finds its place stays out', async () => {
  disk.held.set('tree.jpg', 'leaves');
  const part = emptyDraft('photo', { photos: [...photos, { uri: 'tree.jpg' }], tried: 1 });
  const composer = createComposer({ userId: 'mona', kind: 'photo', seed: { part } });
  const unsent = createUnsentPost(composer);
  // Taken before the spy is set, so that the replacement can still do the real write.
  const write = disk.files.write;
  const writing = vi.spyOn(disk.files, 'write').mockImplementationOnce(async (...written) => {
    composer.change(part.key, { photos: part.photos.slice(1) });
    await write(...written);
  });
  closings.push(unsent.open());
  await unsent.whenRestored();
  writing.mockRestore();
  expect(composer.store.get().parts[0].photos).toEqual([{ uri: expect.stringMatching(/photo-draft\/tree/) }]);
});

// discard is called before the keeper has restored anything. The outbox must still be cleared, or
// the post that was thrown away would remain there.
test('a refused post that is thrown away before it has found its place leaves the outbox', async () => {
  const part = emptyDraft('thought', { body: 'Refused', tried: 1 });
  const unsent = createUnsentPost(createComposer({ userId: 'mona', seed: { part } }));
  closings.push(unsent.open());
  unsent.discard();
  await unsent.whenRestored();
  expect(discard).toHaveBeenCalledWith('mona', part.key, expect.anything());
});

// A thought normally leaves at once, but here it has no safe draft, so the sender stays and
// unlocks the composer again. The disk is made to fail only after the opening, which needs it.
test('on a full disk a thought without a connection stays on the screen', async () => {
  server.answers[POSTS] = noConnection;
  const { send, state, goBack } = await openComposer('thought', { body: 'Nowhere else' });
  const writing = vi.spyOn(disk.files, 'write').mockRejectedValue(new Error('The disk is full.'));
  await send();
  writing.mockRestore();
  expect(goBack).not.toHaveBeenCalled();
  expect(state()).toMatchObject({ busy: false, parts: [{ body: 'Nowhere else' }] });
});

test.each<[string, Partial<PostDraft>]>([
  ['quote', { body: 'Mine', character: 'Omar' }],
  ['voice', { body: 'Mine', voice: { uri: 'sea.jpg', durationMs: 900 } }],
])(
  'a %s for a thread that is gone can be shared by itself, with nobody until its writer chooses',
  async (kind, fields) => {
    // The answer depends on the body: a post that names a thread gets 404, and one without is
    // accepted. A second attempt that still carried the old thread would fail again.
    server.answers[POSTS] = ({ body }) =>
      (body as { continuesPostId?: string }).continuesPostId
        ? { status: 404, body: { error: 'The thread is gone.' } }
        : { body: { postId: 'one' } };
    const first = await openComposer(kind, fields, 'gone');
    await first.send({ ...terms, continues: 'gone' });
    // A recording stays on the screen; words are found where such posts are begun.
    const again = kind === 'voice' ? first : await openComposer(kind);
    await vi.waitFor(() => expect(again.state().parts[0].body).toBe('Mine'));
    // Or the next start would take back whom its writer has chosen meanwhile.
    expect(await readPhotoDraft('mona', 'continues-gone')).toBeNull();
    // The thread is read from the composer now, after it was let go. The post then starts locked
    // with no recipients, so words meant for one thread do not reach a wider circle unasked.
    await again.send({ ...terms, continues: again.continues() });
    expect(server.calls.at(-1)?.body).toMatchObject({ audience: 'lock', recipientIds: [] });
    expect(server.calls.at(-1)?.body).not.toHaveProperty('continuesPostId');
    expect(server.calls).toHaveLength(2);
  },
);

// The photo was copied into the thread's draft on the earlier visit. When that draft is given up
// its files must move along, so the test follows the part's present uri and expects the original
// bytes there.
test('a photo of an earlier visit goes along when its thread is gone', async () => {
  server.answers[POSTS] = ({ body }) =>
    (body as { continuesPostId?: string }).continuesPostId
      ? { status: 404, body: { error: 'The thread is gone.' } }
      : { body: { postId: 'one' } };
  await savePhotoDraft('mona', emptyDraft('photo', { photos }), new Map(), { name: 'continues-gone' });
  const { send, state } = await openComposer('photo', {}, 'gone');
  await send({ ...terms, continues: 'gone' });
  expect(disk.held.get(state().parts[0].photos[0].uri)).toBe('pixels');
});
