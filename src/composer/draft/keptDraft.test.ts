/*
 * Tests how unfinished posts are saved, read back, aged and removed, and how composers share out
 * the folders, against a disk held in memory. A photo's content is its first address, so
 * contents() can tell what a copy was made from, whatever the copy is called. The disk is emptied
 * before each test, while the tested module's own state, such as its map of sources, lasts from
 * one to the next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DAY } from '@/core/time/dates';
import { noteServerTime } from '@/core/time/serverNow';
import { readPhotoDraft, removePhotoDraft, savePhotoDraft, takeFolder } from './keptDraft';
import { emptyDraft } from './postDraft';

/**
 * vi.mock is lifted above the imports, so the disk that its factory uses has to be made in
 * vi.hoisted.
 */
const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => ({ files: disk.files }));

const FOLDER = 'file:/documents/zemb-offline/mona/photo-draft/';
const kept = () => disk.files.list(FOLDER).map((uri) => uri.slice(FOLDER.length));

/** A draft of photos whose content is their address. */
function draftOf(...uris: string[]) {
  for (const uri of uris) disk.held.set(uri, uri);
  return emptyDraft('photo', { photos: uris.map((uri) => ({ uri })) });
}
const save = (...uris: string[]) => savePhotoDraft('mona', draftOf(...uris), new Map());
const contents = async () =>
  (await readPhotoDraft('mona'))?.draft.photos.map(({ uri }) => disk.held.get(uri));

beforeEach(() => disk.held.clear());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('photos of one name stay apart, each with its own upload', async () => {
  // The second image.jpg becomes image-2.jpg. Both Arabic names turn into ___.jpg, so the latter
  // gets ___-2.jpg. A photo called draft.json must not overwrite the record and becomes
  // draft-2.json.
  const uris = ['a/image.jpg', 'b/image.jpg', 'c/بحر.jpg', 'c/قمر.jpg', 'd/draft.json'];
  const draft = draftOf(...uris);
  await savePhotoDraft('mona', draft, new Map([['b/image.jpg', '/uploads/b']]));
  expect(await contents()).toEqual(uris);
  expect(await readPhotoDraft('mona')).toMatchObject({
    draft: { key: draft.key },
    uploads: [[`${FOLDER}image-2.jpg`, '/uploads/b']],
  });
});

test('saving again copies nothing twice, and clears away what the draft no longer has', async () => {
  const write = vi.spyOn(disk.files, 'write');
  await save('a/image.jpg', 'b/image.jpg');
  await save('b/image.jpg');
  await save('b/image.jpg');
  // The first save copies both photos. The later ones find b/image.jpg by its source, so it keeps
  // the name image-2.jpg although image.jpg is free again.
  expect(write.mock.calls.map(([, , copies]) => copies?.size)).toEqual([2, 0, 0]);
  expect(kept().sort()).toEqual(['draft.json', 'image-2.jpg']);
});

test('calls take their turns, also after one that failed', async () => {
  const unreadable = emptyDraft('photo', { photos: [{ uri: 'gone.jpg' }] });
  // All five are called before the first is done. The read finds nothing because the removal had
  // its turn before it.
  const outcomes = await Promise.allSettled([
    save('one.jpg'),
    removePhotoDraft('mona'),
    readPhotoDraft('mona'),
    savePhotoDraft('mona', unreadable, new Map()),
    save('two.jpg'),
  ]);
  expect(outcomes[2]).toEqual({ status: 'fulfilled', value: null });
  expect(outcomes[3].status).toBe('rejected');
  expect(await contents()).toEqual(['two.jpg']);
});

test('a draft lives seven days from its last change, and for ever once it was shared', async () => {
  vi.useFakeTimers();
  await save('one.jpg');
  vi.advanceTimersByTime(7 * DAY - 1);
  // Saving starts the seven days anew. One millisecond short of them the draft is still there; at
  // exactly seven days the read finds it too old and removes its folder.
  await save('one.jpg');
  vi.advanceTimersByTime(7 * DAY - 1);
  expect(await contents()).toEqual(['one.jpg']);
  vi.advanceTimersByTime(1);
  expect(await readPhotoDraft('mona')).toBeNull();
  expect(kept()).toEqual([]);
  await savePhotoDraft('mona', emptyDraft('photo', { body: 'Shared', tried: 1 }), new Map());
  vi.advanceTimersByTime(30 * DAY);
  expect((await readPhotoDraft('mona'))?.draft.body).toBe('Shared');
});

test('a draft outlives a phone’s clock that is weeks ahead, and is then set right', async () => {
  vi.useFakeTimers();
  await save('one.jpg');
  const now = Date.now();
  vi.setSystemTime(now + 20 * DAY);
  // The age is taken from the earlier of the two clocks, so the phone's 20 extra days do not
  // count.
  noteServerTime(now, Date.now());
  expect(await contents()).toEqual(['one.jpg']);
  vi.setSystemTime(now);
  // The record is stamped with the later clock, so a server time that lags cannot make it look
  // old.
  await save('one.jpg');
  noteServerTime(now, now);
  expect(await contents()).toEqual(['one.jpg']);
});

test('a restored draft that grows old while it is open keeps its photos', async () => {
  vi.useFakeTimers();
  await save('one.jpg');
  const { draft } = (await readPhotoDraft('mona'))!;
  vi.advanceTimersByTime(8 * DAY);
  await savePhotoDraft('mona', draft, new Map());
  expect(await contents()).toEqual(['one.jpg']);
});

test('a record without its photos stays, as does one that cannot be read just now; a damaged one goes', async () => {
  await save('one.jpg');
  disk.held.delete(`${FOLDER}one.jpg`);
  // No photo is left to restore, so the answer is null, but the record itself is sound and stays.
  expect(await readPhotoDraft('mona')).toBeNull();
  expect(kept()).toEqual(['draft.json']);
  // The text is read outside the try that deals with damage, so this failure reaches the caller
  // before anything is removed.
  vi.spyOn(disk.files, 'readText').mockRejectedValueOnce(new Error('Not now.'));
  await expect(readPhotoDraft('mona')).rejects.toThrow();
  expect(kept()).toEqual(['draft.json']);
  disk.held.set(`${FOLDER}draft.json`, '{"startedAt":');
  expect(await readPhotoDraft('mona')).toBeNull();
  expect(kept()).toEqual([]);
});

test('a chain comes back with its recording and its video; what has lost its file is left out', async () => {
  for (const uri of ['take.m4a', 'clip.mp4', 'still.jpg']) disk.held.set(uri, uri);
  const first = emptyDraft('thought', { body: 'One', postId: 'out' });
  const more = [
    emptyDraft('voice', { voice: { uri: 'take.m4a', durationMs: 900 } }),
    emptyDraft('photo', {
      video: { uri: 'clip.mp4', still: 'still.jpg', durationMs: 900, width: 4, height: 3 },
    }),
  ];
  await savePhotoDraft('mona', first, new Map(), { more });
  expect(await readPhotoDraft('mona')).toMatchObject({
    draft: { body: 'One', postId: 'out' },
    more: [
      { voice: { uri: `${FOLDER}take.m4a` } },
      { video: { uri: `${FOLDER}clip.mp4`, still: `${FOLDER}still.jpg` } },
    ],
  });
  // A video needs both its clip and its still. The part itself stays in the chain, so its index is
  // still 1.
  disk.held.delete(`${FOLDER}clip.mp4`);
  expect((await readPhotoDraft('mona'))?.more[1].video).toBeNull();
});

test('each composer has a folder of its own, and takes up what another left', async () => {
  await save('one.jpg');
  const first = await takeFolder('mona', 'photo-draft', true);
  const second = await takeFolder('mona', 'photo-draft', true);
  expect([first?.name, second?.name]).toEqual(['photo-draft', 'photo-draft-2']);
  first?.release();
  second?.release();
  // With false the filled photo-draft is passed over, and the empty photo-draft-2 is taken.
  const seeded = await takeFolder('mona', 'photo-draft', false);
  expect(seeded?.name).toBe(second?.name);
  seeded?.release();
});

test('however many drafts were left behind, each is found again, and the next has a place', async () => {
  const folders = [];
  for (let count = 1; count <= 60; count++) {
    const folder = await takeFolder('mona', 'photo-draft', false);
    // The folder serves as the options, of which it has the name. Filling it sends the next
    // takeFolder one number on.
    await savePhotoDraft('mona', emptyDraft('photo', { body: `${count}` }), new Map(), folder);
    folders.push(folder);
  }
  expect(folders.at(-1)?.name).toBe('photo-draft-60');
  for (const folder of folders) folder?.release();
  // The others were sent or thrown away.
  for (const folder of folders.slice(0, -1)) await removePhotoDraft('mona', folder!.name);
  // The one folder still filled is taken up first. It is then held, so the next call gets the
  // lowest empty place.
  expect((await takeFolder('mona', 'photo-draft', true))?.name).toBe('photo-draft-60');
  expect((await takeFolder('mona', 'photo-draft', true))?.name).toBe('photo-draft');
});
