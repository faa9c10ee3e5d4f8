import { expect, test, vi } from 'vitest';
import { readPhotoDraft, savePhotoDraft } from './keptDraft';
import { emptyDraft } from './postDraft';
import { draftsRead, draftsSave, draftsSetAside } from './savedDrafts';

/**
 * Hoisted, since vi.mock is moved above the imports and its factory needs the disk by then.
 */
const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => ({ files: disk.files }));

test('whatever was typed is kept when a draft takes its place, and what came from there is kept once', async () => {
  const question = emptyDraft('thought', { body: 'Where to?' });
  const poll = ['Sea', 'Desert'];
  const parts = [question, emptyDraft('thought', { poll }), { ...question, poll }, question];
  // One after another, because each call compares its text with the drafts already written. Of
  // five, the repeated question and the blank poll are dropped.
  for (const part of [...parts, emptyDraft('thought', { poll: ['', ' '] })])
    await draftsSetAside('mona', part);
  const kept = (await draftsRead('mona')).map(({ part }) => [part?.body, part?.poll]);
  expect(kept).toHaveLength(3);
  // Drafts saved within the same millisecond have no settled order.
  expect(kept).toEqual(
    expect.arrayContaining([
      ['Where to?', []],
      ['', poll],
      ['Where to?', poll],
    ]),
  );
});

test('a saved draft that was to be a voice note first is kept like any other once it is taken up', async () => {
  const voice = { uri: 'gone-since.m4a', durationMs: 900 };
  await draftsSave('hind', emptyDraft('thought', { body: 'Rather in words', voice }));
  // The file still names the recording, but reading sets voice to null.
  const [{ part }] = await draftsRead('hind');
  await savePhotoDraft('hind', emptyDraft('thought', part), new Map());
  expect(await readPhotoDraft('hind')).toMatchObject({ draft: { body: 'Rather in words' } });
});
