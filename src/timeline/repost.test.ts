/*
 * Checks which posts the server re-posts, how the outcome is told and what a shared picture sends.
 * Files, questions and uploads are faked and the server answers from a table, so the sharing code
 * itself runs up to its requests. Each test starts with mona as the account, and the post is
 * omar's unless a case changes it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { fakeServer, noConnection } from '@/core/fakes';
import { onPosted } from '@/core/posting/postEvents';
import { postingStatus } from '@/core/posting/postingStatus';
import { buildRow } from './buildRow';
import type { Post } from './post';
import { postShareCard, rezembesOnServer, rezembOnServer } from './repost';

/**
 * Mocks are set up before the imports run, so the fake disk has to be made in the hoisted part to
 * exist by then.
 */
const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => disk);

vi.mock('@/design/controls/alert', () => ({ ask: async () => false }));
vi.mock('@/core/uploads', () => ({ uploadImage: async () => 'https://a.test/card.webp' }));

const english = (en: string) => en;
const post = (change: Partial<Post> = {}): Post => ({
  id: 'p1',
  kind: 'post',
  createdAt: '2026-05-20T11:00:00Z',
  body: 'Hello',
  reactions: [],
  authorId: 'omar',
  username: ' omar ',
  ...change,
});
const row = (change?: Partial<Post>) => buildRow(post(change), 0);

beforeEach(() => void changeAccount('mona'));
afterEach(() => vi.unstubAllGlobals());

// A target decides before the media does: a photo alone is not re-posted by the server, but one
// with a track is.
it.each<[boolean, Partial<Post>]>([
  [true, {}],
  [false, { body: ' \n' }],
  [false, { authorId: 'mona' }],
  [false, { authorId: null }],
  [false, { kind: 'photo', imageUrl: '/a.jpg' }],
  [true, { kind: 'photo', imageUrl: '/a.jpg', targetType: 'track' }],
])('the server re-posts (%s) %j', (onServer, change) => {
  expect(rezembesOnServer(row(change), 'mona')).toBe(onServer);
});

it('tells in the pill how sharing went', async () => {
  const posted = vi.fn();
  const stop = onPosted(posted);
  // The slash in the id must arrive encoded, as one segment of the path.
  const server = fakeServer({ 'POST /api/mobile/posts/a%2Fb/rezemb': { body: { ok: true } } });
  expect(await rezembOnServer('a/b', english)).toBe(true);
  expect(postingStatus.state()).toMatchObject({ kind: 'sent', label: 'Shared to timeline' });
  // The server's own words are shown in place of the general failure text.
  server.answers['POST /api/mobile/posts/a%2Fb/rezemb'] = { status: 403, body: { error: 'Not this one.' } };
  expect(await rezembOnServer('a/b', english)).toBe(false);
  expect(postingStatus.state()).toMatchObject({ kind: 'failed', message: 'Not this one.' });
  // Two shares but one announcement, as a failed share announces nothing.
  expect(posted).toHaveBeenCalledTimes(1);
  stop();
});

it('shares a picture once, although its first answer is lost', async () => {
  const server = fakeServer({ 'POST /api/mobile/posts': noConnection });
  const tap = () => postShareCard(new Uint8Array([1]), post(), 'mona', english);
  expect(await tap()).toBe(false);
  server.answers['POST /api/mobile/posts'] = { body: {} };
  // The taps run one after the other. The second reuses the key kept from the lost answer, and its
  // success forgets that key, so the third counts as a new share.
  expect([await tap(), await tap()]).toEqual([true, true]);
  const [lost, found, next] = server.calls.map(({ body }) => (body as Record<string, string>).idempotencyKey);
  expect(found).toBe(lost);
  expect(next).not.toBe(lost);
});

// The viewer's own post gets neither name nor tag. An unwanted name is left out of the text only,
// and the author is still tagged.
it.each<[string, Partial<Post>, string, string[] | undefined, boolean?]>([
  ['names and tags its author', {}, '@omar', ['omar']],
  ['keeps back a name that is not wanted', { authorCardUsername: false }, '', ['omar']],
  ['tags nobody for the viewer', { authorId: 'mona' }, '', undefined],
  ['stays hidden until a tap', { spoiler: true }, '@omar', ['omar'], true],
])('a shared picture %s', async (_what, change, body, taggedUserIds, spoiler) => {
  const server = fakeServer({ 'POST /api/mobile/posts': { body: {} } });
  expect(await postShareCard(new Uint8Array([1]), post(change), 'mona', english)).toBe(true);
  // toEqual passes over undefined values, so cases without a spoiler or tags also match a body
  // that lacks those keys. The image address is the one the faked upload answers, not the local
  // file the record started with.
  expect(server.calls[0].body).toEqual({
    kind: 'photo',
    body,
    imageUrl: 'https://a.test/card.webp',
    audience: 'friends',
    title: 'rezemb',
    pictureOf: 'p1',
    spoiler,
    taggedUserIds,
    idempotencyKey: expect.stringMatching(/^android-rezemb-[a-z0-9]+-[a-z0-9]{1,8}$/),
  });
});
