import { expect, test, vi } from 'vitest';
import { emptyDraft } from './postDraft';
import { draftsRead, draftsSetAside } from './savedDrafts';

const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => ({ files: disk.files }));

test('whatever was typed is kept when a draft takes its place, and what came from there is kept once', async () => {
  const question = emptyDraft('thought', { body: 'Where to?' });
  const poll = ['Sea', 'Desert'];
  const parts = [question, emptyDraft('thought', { poll }), { ...question, poll }, question];
  for (const part of [...parts, emptyDraft('thought', { poll: ['', ' '] })])
    await draftsSetAside('mona', part);
  const kept = (await draftsRead('mona')).map(({ part }) => [part?.body, part?.poll]);
  expect(kept).toHaveLength(3);
  expect(kept).toEqual(
    expect.arrayContaining([
      ['Where to?', []],
      ['', poll],
      ['Where to?', poll],
    ]),
  );
});
