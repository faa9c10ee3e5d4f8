import { beforeEach, expect, test, vi } from 'vitest';
import { enqueue, flush } from '@/android/offline/outbox';
import { changeAccount } from '@/core/account';
import { fakeBrowser, fakeServer } from '@/core/fakes';
import { keptDrafts, savePhotoDraft } from '../draft/keptDraft';
import { emptyDraft, type PostDraft } from '../draft/postDraft';
import { draftsRead, draftsReturn } from '../draft/savedDrafts';
import { sendClosedOver } from './closedOver';

const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => ({ files: disk.files }));
vi.mock('@/platform/zembNative', () => ({ ZembNative: {} }));
vi.mock('@/android/offline/outbox', () => ({ enqueue: vi.fn(), flush: vi.fn() }));

const path = '/api/mobile/posts';
const keep = (name: string, fields: Partial<PostDraft>) =>
  savePhotoDraft('mona', emptyDraft('thought', { tried: true, ...fields }), new Map(), {
    name,
    shared: { path, body: { body: fields.body }, preview: '' },
  });
const sent = () => vi.mocked(enqueue).mock.calls.map(([, { body }]) => body.body);
const left = async () => (await keptDrafts('mona')).map(({ body }) => body);

beforeEach(() => {
  fakeBrowser();
  disk.held.clear();
  vi.clearAllMocks();
  changeAccount('mona');
});

test('a post that had come through is not sent again, but what was corrected since is', async () => {
  fakeServer({ 'GET /api/mobile/sent': { body: { hasArrived: true, answer: { postId: 'one' } } } });
  await keep('thought-draft', { body: 'As sent' });
  const corrected = emptyDraft('thought', { body: 'Corrected', isCorrected: true });
  await keep('thought-draft-2', corrected);
  await draftsReturn('mona', 'Corrected', corrected);
  await sendClosedOver('mona');
  expect(sent()).toEqual(['Corrected']);
  expect([await left(), await draftsRead('mona')]).toEqual([[], []]);
});

test('a post that the outbox has no room for stays where it is, and the next one goes out', async () => {
  fakeServer({ 'GET /api/mobile/sent': { body: { hasArrived: false } } });
  await keep('thought-draft', { body: 'Large' });
  await keep('thought-draft-2', { body: 'Small' });
  vi.mocked(enqueue).mockRejectedValueOnce(new Error('The disk is full.'));
  await sendClosedOver('mona');
  expect(sent()).toEqual(['Large', 'Small']);
  expect(await left()).toEqual(['Large']);
  expect(flush).toHaveBeenCalledOnce();
});
