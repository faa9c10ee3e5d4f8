/*
 * Checks the capture guard together with the loading of protected photos, with the native module
 * and `fetch` replaced. The fake device hands the guard's listener to the tests, which call it to
 * play a screenshot or a recording. Every request is noted in `sent`, so the tests can compare
 * what was reported or loaded, and in which order. Modules are not reloaded between tests, so each
 * test has to release the showings it made.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { showProtected, showProtectedBoof } from './captureGuard';
import { loadProtectedPhoto, protectedPostId } from './protectedPhotos';

/**
 * `hear` is the guard's listener while a watch runs, and undefined otherwise. `unwatched` is not
 * reset between tests, so exact counts hold only as long as no earlier test has ended a watch.
 */
const device = vi.hoisted(() => ({
  hear: undefined as ((event: { kind: string; active: boolean }) => void) | undefined,
  unwatched: 0,
}));
vi.mock('@/platform/system/appState', () => ({ isActive: () => true, onActiveChange: () => () => {} }));
// Gives the blob's plain text, so a loaded photo can be compared with the word "picture".
vi.mock('@/platform/storage/dataUrl', () => ({ dataUrl: (blob: Blob) => blob.text() }));
vi.mock('@/platform/zembNative', () => ({
  ZembNative: {
    addListener: (_event: string, hear: typeof device.hear) => {
      device.hear = hear;
      return {
        remove() {
          device.hear = undefined;
        },
      };
    },
    // Answers that no recording runs, but only in a later microtask; until then the watch counts
    // as unanswered.
    protectedWatch: async () => false,
    async protectedUnwatch() {
      device.unwatched += 1;
    },
  },
}));

const picture = () => {
  const headers = { 'Content-Type': 'image/webp', 'X-Zemb-Viewer': 'mona' };
  return new Response('picture', { headers });
};
let sent: string[];
let photo: () => Response;
beforeEach(() => {
  changeAccount('mona');
  sent = [];
  photo = picture;
  // Tells the two kinds of request apart by their body: a capture report has one and is noted as
  // path and action, a photo load has none and gets what `photo` returns.
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    const path = url.replace(/^https?:\/\/[^/]+/, '');
    sent.push(body ? `${path} ${JSON.parse(String(body)).action}` : path);
    return body ? new Response('{}') : photo();
  });
});
afterEach(() => vi.unstubAllGlobals());

// The id comes back decoded. A photo number that is not numeric, or a broken escape such as %ZZ,
// gives null instead of throwing.
it.each([
  ['https://a.test/api/mobile/posts/a%20b/photos/2?variant=preview', 'a b'],
  ['/api/mobile/posts/p1/photos/0', 'p1'],
  ['/api/mobile/posts/p1/photos/x', null],
  ['/api/mobile/posts/%ZZ/photos/1', null],
  [undefined, null],
])('%s belongs to %s', (address, id) => {
  expect(protectedPostId(address)).toBe(id);
});

it('watches while protected posts are shown, and reports captures of those', () => {
  const releases = [showProtected('a'), showProtected('a'), showProtected('b')];
  // Post "a" is still shown by its second release, so it is reported, and once only, although it
  // was registered twice.
  releases[0]();
  device.hear?.({ kind: 'screenshot', active: true });
  device.hear?.({ kind: 'recording', active: true });
  // Repeats the state already known, so it adds nothing to `sent`.
  device.hear?.({ kind: 'recording', active: true });
  const social = (id: string, action: string) => `/api/mobile/posts/${id}/social ${action}`;
  expect(sent).toEqual([
    social('a', 'screenshot'),
    social('b', 'screenshot'),
    social('a', 'recording'),
    social('b', 'recording'),
  ]);
  releases[1]();
  expect(device.unwatched).toBe(0);
  releases[2]();
  expect([device.unwatched, device.hear]).toEqual([1, undefined]);
});

it('tells a Poof of a recording that runs, but not of one that may have ended unwatched', async () => {
  const [first, second, later] = [vi.fn(), vi.fn(), vi.fn()];
  const releases = [showProtectedBoof('a', first)];
  // Lets the device's answer arrive. Only an answered watch tells a newcomer of a running
  // recording, as "b" is told below.
  await Promise.resolve();
  device.hear?.({ kind: 'recording', active: true });
  releases.push(showProtectedBoof('b', second));
  for (const release of releases) release();
  // The last release ended the watch while `recording` was still true. This new watch has no
  // answer yet, so the old value must not reach `later`; the answer that follows is false.
  const release = showProtectedBoof('c', later);
  await Promise.resolve();
  release();
  const told = [['recording', true]];
  expect([first, second, later].map(({ mock }) => mock.calls)).toEqual([told, told, []]);
});

it('loads a photo once for each account, and again after a failure', async () => {
  const address = '/api/mobile/posts/a/photos/1';
  const page = { headers: { 'Content-Type': 'text/html' } };
  // A refusal, an empty body and a web page sent with status 200 all count as failures. None is
  // remembered, or the loads below would give null as well.
  for (const failure of [new Response('', { status: 404 }), new Response(''), new Response('Log in', page)]) {
    photo = () => failure;
    expect(await loadProtectedPhoto(address, false)).toBeNull();
  }
  sent = [];
  photo = picture;
  const loaded = { data: 'picture', viewer: 'mona' };
  expect(await loadProtectedPhoto(`${address}#top`, false)).toEqual(loaded);
  expect(await loadProtectedPhoto(address, false)).toEqual(loaded);
  await loadProtectedPhoto(`${address}?size=2`, true);
  changeAccount('omar');
  await loadProtectedPhoto(address, false);
  // Four loads, three requests: the fragment is ignored, so the first two share one. The preview
  // replaces the query with its own, and the other account has to load the photo anew.
  expect(sent).toEqual([address, `${address}?variant=preview`, address]);
});

it('keeps the photos that were seen last, not all that were ever seen', async () => {
  const see = (post: string) => loadProtectedPhoto(`/api/mobile/posts/${post}/photos/1`, false);
  await see('once');
  // "often" is looked at in each round and so stays among the latest, while a hundred others push
  // "once" out. That one is therefore loaded twice, "often" a single time.
  for (let post = 0; post < 100; post += 1) await Promise.all([see(`p${post}`), see('often')]);
  await see('once');
  const loadsOf = (post: string) => sent.filter((address) => address.includes(post)).length;
  expect([loadsOf('once'), loadsOf('often')]).toEqual([2, 1]);
});
