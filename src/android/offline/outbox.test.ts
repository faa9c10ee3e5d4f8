import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { SentPost } from '@/composer/draft/postRequest';
import { changeAccount } from '@/core/account';
import { fakeBrowser, fakeServer, noConnection } from '@/core/fakes';
import { OUT_ALREADY } from '@/core/outgoing/key';
import { readTry, writeTry } from '@/core/outgoing/postTry';
import { onPosted } from '@/core/posting/postEvents';
import { choose } from '@/design/controls/alert';
import { hold } from '@/platform/storage/holds';
import { discard, enqueue, flush, queued, retry } from './outbox';
import type { QueuedPost } from './queuedPost';

const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => ({ files: disk.files }));
vi.mock('@/design/controls/alert', () => ({ choose: vi.fn() }));
vi.mock('@/platform/zembNative', () => ({
  ZembNative: {
    compressPhoto: async (uri: string) => {
      if (disk.held.get(uri) === 'unreadable') throw new Error('Not a picture.');
      return uri;
    },
  },
}));
vi.mock('@/platform/network/http', async (original) => {
  const http = await original<typeof import('@/platform/network/http')>();
  // Forms go out as a plain call here; how a browser builds them is the browser's.
  return {
    ...http,
    sendForm: (url: string, _parts: unknown, call: object) => http.send(url, { ...call, method: 'POST' }),
  };
});

const queue = 'file:/documents/zemb-offline/mona/queue/';
const post = (
  id: string,
  createdAt: number,
  more: Partial<Pick<QueuedPost, 'photos' | 'voice'>> = {},
): QueuedPost => ({
  id,
  createdAt,
  path: '/api/mobile/posts',
  body: { idempotencyKey: id } as SentPost,
  preview: id,
  ...more,
});

let generation: number;
let server: ReturnType<typeof fakeServer>;
/** The keys of the posts that reached the server. */
const sent = () =>
  server.calls
    .filter((call) => call.path === '/api/mobile/posts')
    .map((call) => (call.body as { idempotencyKey: string }).idempotencyKey);

beforeEach(() => {
  fakeBrowser();
  disk.held.clear();
  disk.held.set('picked.jpg', 'pixels');
  disk.held.set('broken.jpg', 'unreadable');
  generation = changeAccount('mona');
  server = fakeServer({
    'GET /api/auth/get-session': { body: { user: { id: 'mona', emailVerified: true } } },
    'POST /api/upload': { body: { url: '/uploads/1.webp' } },
    'POST /api/mobile/posts': { body: {} },
  });
});
afterEach(() => {
  vi.unstubAllGlobals();
});

test('posts go out oldest first with their photos, and leave nothing behind', async () => {
  const posted = vi.fn();
  const silence = onPosted(posted);
  await enqueue('mona', post('new', 2000), generation);
  await enqueue('mona', post('old', 1000, { photos: [{ uri: 'picked.jpg' }] }), generation);
  expect((await queued('mona')).map((each) => each.id)).toEqual(['old', 'new']);
  await flush('mona', generation);
  silence();
  expect(server.calls.find((call) => call.path === '/api/mobile/posts')!.body).toEqual({
    idempotencyKey: 'old',
    imageUrl: '/uploads/1.webp',
    extraImageUrls: [],
  });
  expect([sent(), posted.mock.calls.length]).toEqual([['old', 'new'], 2]);
  expect([...disk.held.keys()].filter((uri) => uri.startsWith(queue))).toEqual([]);
});

test.each([
  ['Change it', undefined, '2 replaces 1'],
  ['Share as another one', undefined, '2 replaces 2'],
  ['Not now', 'Out.', '2 replaces 2 asks byItself'],
])(
  '"%s" is heard for a post that is out already, and the others do not wait for that',
  async (text, failure, attempt) => {
    const asking = readTry('2 replaces 2 asks byItself');
    await enqueue('mona', { ...post('Hello', 1), attempt: asking }, generation);
    await enqueue('mona', post('Next', 2), generation);
    server.answers['POST /api/mobile/posts'] = ({ body }) =>
      (body as SentPost).idempotencyKey === 'Next'
        ? { body: {} }
        : { status: 409, body: { error: 'Out.', code: OUT_ALREADY } };
    let answer = () => {};
    vi.mocked(choose).mockImplementationOnce(
      (_title, _words, choices) =>
        new Promise((resolve) => {
          answer = () => resolve(choices.find((each) => each.text === text)!.answer);
        }),
    );
    await flush('mona', generation);
    expect(await queued('mona')).toMatchObject([{ id: 'Hello', failed: 'Out.' }]);
    // A page of an older version beside this one would take anything but words for damaged.
    expect(JSON.parse(String(disk.held.get(`${queue}Hello.json`))).attempt).toBe(writeTry(asking));
    server.answers['POST /api/mobile/posts'] = noConnection;
    answer();
    await vi.waitFor(async () => {
      const [left] = await queued('mona');
      expect([left.failed, writeTry(left.attempt!)]).toEqual([failure, attempt]);
    });
  },
);

test('a refusal marks its post, an unreadable photo leaves its post, and the others go out', async () => {
  await enqueue('mona', post('photo', 1, { photos: [{ uri: 'broken.jpg' }] }), generation);
  await enqueue('mona', post('lost', 2, { voice: { uri: 'picked.jpg', durationMs: 900 } }), generation);
  disk.held.delete(`${queue}lost/voice.m4a`);
  await enqueue('mona', post('refused', 3), generation);
  await enqueue('mona', post('fine', 4), generation);
  server.answers['POST /api/mobile/posts'] = ({ body }) =>
    (body as { idempotencyKey: string }).idempotencyKey === 'refused'
      ? { status: 400, body: { error: 'Too long.' } }
      : { body: {} };
  await flush('mona', generation);
  const left = await queued('mona');
  expect(left.map((each) => [each.id, each.failed])).toEqual([
    ['photo', undefined],
    ['lost', undefined],
    ['refused', 'Too long.'],
  ]);
  await discard('mona', 'photo', generation);
  server.answers['POST /api/mobile/posts'] = { body: {} };
  await retry('mona', left[2], generation);
  expect(sent()).toEqual(['refused', 'fine', 'refused']);
});

test.each([
  ['a failing server', { status: 503, body: {} }],
  ['a lost connection', noConnection],
])('%s stops the queue and changes nothing', async (_name, answer) => {
  await enqueue('mona', post('one', 1), generation);
  await enqueue('mona', post('two', 2), generation);
  const before = new Map(disk.held);
  server.answers['POST /api/mobile/posts'] = answer;
  await flush('mona', generation);
  expect(sent()).toEqual(['one']);
  expect(disk.held).toEqual(before);
});

test.each(['/api/mobile/posts', '/api/upload'])(
  "a post that a network's filter refuses at %s waits for another one, and the next go out",
  async (path) => {
    // What was uploaded for a post is remembered by its time.
    await enqueue('mona', post('filtered', path.length, { photos: [{ uri: 'picked.jpg' }] }), generation);
    await enqueue('mona', post('fine', 100), generation);
    const answer = server.answers[`POST ${path}`];
    const filter = { status: 406, text: '<h1>Blocked</h1>' };
    server.answers[`POST ${path}`] = ({ body }) =>
      (body as SentPost | undefined)?.idempotencyKey === 'fine' ? { body: {} } : filter;
    await flush('mona', generation);
    expect((await queued('mona')).map(({ id, failed }) => [id, failed])).toEqual([['filtered', undefined]]);
    server.answers[`POST ${path}`] = answer;
    await flush('mona', generation);
    expect([sent().slice(-2), await queued('mona')]).toEqual([['fine', 'filtered'], []]);
  },
);

test('photos that got out before the line broke, or before their post came to wait, are not sent again', async () => {
  const photos = ['picked.jpg', 'second.jpg', 'third.jpg'].map((uri) => ({ uri }));
  for (const { uri } of photos) disk.held.set(uri, 'pixels');
  await enqueue('mona', post('album', 1, { photos }), generation, [['picked.jpg', '/0.webp']]);
  const uploaded = () => server.paths().filter((path) => path === 'POST /api/upload').length;
  server.answers['POST /api/upload'] = () =>
    uploaded() === 2 ? noConnection : { body: { url: `/${uploaded()}.webp` } };
  await flush('mona', generation);
  await flush('mona', generation);
  expect(uploaded()).toBe(3);
  expect(server.calls.at(-1)?.body).toMatchObject({
    imageUrl: '/0.webp',
    extraImageUrls: ['/1.webp', '/3.webp'],
  });
});

test('a post deleted while its photo uploads is not published', async () => {
  await enqueue('mona', post('regretted', 1, { photos: [{ uri: 'picked.jpg' }] }), generation);
  await enqueue('mona', post('kept', 2), generation);
  server.answers['POST /api/upload'] = () => {
    void discard('mona', 'regretted', generation);
    return { body: { url: '/uploads/1.webp' } };
  };
  await flush('mona', generation);
  expect(sent()).toEqual(['kept']);
});

test('a post on its first try, in whichever tab, is none that waits', async () => {
  await enqueue('mona', post('shared', 1), generation);
  const release = await hold(`${queue}shared.json`);
  expect(await queued('mona')).toEqual([]);
  release?.();
  expect(await queued('mona')).toHaveLength(1);
});

test('nothing is sent for another account', async () => {
  await enqueue('mona', post('one', 1), generation);
  server.answers['GET /api/auth/get-session'] = { body: { user: { id: 'omar', emailVerified: true } } };
  await flush('mona', generation);
  changeAccount('omar');
  await flush('mona', generation);
  expect([sent(), await queued('mona')]).toEqual([[], []]);
  await expect(enqueue('mona', post('two', 2), generation)).rejects.toThrow('Account changed');
});

test.each<[string, Partial<QueuedPost> | null]>([
  ['another name', { id: 'other' }],
  ['another user', { userId: 'omar', sessionGeneration: 1 }],
  ['a photo outside its folder', { photos: [{ uri: 'picked.jpg' }] }],
  ['a voice note without length', { voice: { uri: `${queue}x/voice.m4a`, durationMs: 0 } }],
  ['another endpoint', { path: '/api/mobile/age' as never }],
  ['half a record', null],
])('a record with %s is set aside', async (_name, fault) => {
  disk.held.set(`${queue}x.json`, fault ? JSON.stringify({ ...post('x', 1), ...fault }) : '{"id":');
  disk.held.set(`${queue}y.json`, JSON.stringify(post('y', 1)));
  expect((await queued('mona')).map((each) => each.id)).toEqual(['y']);
  expect([...disk.held.keys()].some((uri) => /x\.json\.\d+\.damaged$/.test(uri))).toBe(true);
});

test('a post with more photos than a record may hold is refused, not kept and lost', async () => {
  const photos = Array.from({ length: 21 }, () => ({ uri: 'picked.jpg' }));
  await expect(enqueue('mona', post('many', 1, { photos }), generation)).rejects.toThrow();
  expect(disk.files.list(queue)).toEqual([]);
});
