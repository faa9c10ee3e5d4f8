/*
 * Drives a whole feed against a faked clock, a fake disk and a `fetch` whose requests wait in
 * `asked` until the test answers or loses them, so that a test chooses the order in which answers
 * arrive. Posts have ids of one character, which lets a list be compared as a word such as
 * `xabcdef`. `open` begins a feed, and `refreshed` sends a refresh and answers it; after that the
 * newest request may be the question about the rows held behind the page, which a test reads
 * through `latest`. The tests share `feed`, `close` and `isAtTop`, which `open` sets anew.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { setOffline } from '@/core/connection';
import { saveCache } from '@/core/data/offlineCache';
import { announceAudienceChanged, announcePosted, announceRemoved } from '@/core/posting/postEvents';
import { postingStatus } from '@/core/posting/postingStatus';
import { marked } from '../marks/marks';
import type { FeedPage, Post } from '../post';
import { createFeed, type Feed } from './feedStore';
import type { HeldRows } from './heldRows';
import { readKeptFeed } from './keptFeed';

/**
 * Hoisted because `vi.mock` is moved above the imports and its factory needs `disk` by then; for
 * the same reason the fake is imported dynamically.
 */
const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => disk);

interface Asked {
  path: string;
  body: unknown;
  /**
   * Resolves once the promises that hang on the answer have run, so the store can be checked right
   * after awaiting it.
   */
  answer: (body: unknown, status?: number) => Promise<void>;
  lose: () => Promise<void>;
}

/** Requests in the order sent; each waits for the test to answer it. */
let asked: Asked[];
let feed: Feed;
let close: () => void;
/**
 * The feed reads this through a function, so a test can move the reader after the feed was
 * created.
 */
let isAtTop: boolean;
/**
 * Advancing by nothing runs the pending promise callbacks and the timers already due, while the
 * clock stands still.
 */
const settle = async () => void (await vi.advanceTimersByTimeAsync(0));

/**
 * Created an hour before the faked present, which the test of ages counts on.
 */
const post = (id: string, change: Partial<Post> = {}): Post => ({
  id,
  kind: 'post',
  createdAt: '2026-05-20T11:00:00Z',
  body: id,
  reactions: [],
  ...change,
});
/** A page of one post for each letter. */
const page = (letters: string, nextCursor: string | null = null, change: Partial<Post> = {}): FeedPage => ({
  posts: [...letters].map((id) => post(id, change)),
  nextCursor,
  user: { id: 'mona', name: 'Mona' },
  profile: { avatarUrl: 'https://a.test/mona.jpg' },
  hasInnerCircleAccess: false,
});
const shown = () =>
  feed.store
    .get()
    .rows.map((row) => row.id)
    .join('');
/**
 * Looked up at each call: a test that answers a request after a newer one was sent has to keep
 * hold of it first.
 */
const latest = () => asked[asked.length - 1];

/**
 * Without `first` the opening request stays unanswered, for tests about what happens before or
 * instead of that answer.
 */
async function open(first?: FeedPage) {
  isAtTop = false;
  feed = createFeed(null, () => isAtTop);
  close = feed.open('mona');
  await settle();
  if (first) await latest().answer(first);
}

/**
 * Relies on `refresh` sending its request synchronously; otherwise `latest` would still be the
 * request before it.
 */
async function refreshed(next: FeedPage) {
  feed.operations.refresh();
  await latest().answer(next);
}

beforeEach(() => {
  vi.useFakeTimers({ now: Date.parse('2026-05-20T12:00:00Z') });
  disk.held.clear();
  changeAccount('mona');
  asked = [];
  vi.stubGlobal(
    'fetch',
    (url: string, init: RequestInit) =>
      new Promise<Response>((resolve, reject) => {
        // Rejects as a real aborted fetch does. A promise settles only once, so answering such a
        // request later has no effect.
        init.signal?.addEventListener('abort', () => reject(new DOMException('Aborted', 'AbortError')));
        asked.push({
          path: url.replace(/^https?:\/\/[^/]+/, ''),
          body: init.body && JSON.parse(String(init.body)),
          answer: (body, status = 200) => {
            resolve(new Response(JSON.stringify(body), { status }));
            return settle();
          },
          lose: () => {
            // The error a real `fetch` gives when the network fails, as opposed to an answer with
            // a bad status.
            reject(new TypeError('Failed to fetch'));
            return settle();
          },
        });
      }),
  );
});
// The feed is closed while the faked clock and `fetch` are still in place, so that nothing of it
// runs on against the real ones.
afterEach(() => {
  close();
  setOffline(false);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// Each row gives the title, the held letters and their cursor, the refreshed page, then the
// expected letters and cursor. In the first, the page ends with `c`, which is held third, so `def`
// stays behind it and the older cursor `f` stays valid. In the thread's case the held `e` has a
// shorter chain than the one on the page, so its old place says nothing about what follows it.
it.each([
  ['keeps what lies behind a page that reaches into it', 'abcdef', 'f', page('xyabc', 'c'), 'xyabcdef', 'f'],
  ['drops everything when the page does not reach it', 'abcdef', 'f', page('xyz', 'z'), 'xyz', 'z'],
  ['ends with a page that has no next one', 'abcdef', 'f', page('xab'), 'xab', null],
  ['keeps it also when everything was held', 'abcdef', null, page('xab', 'b'), 'xabcdef', null],
  [
    'skips nothing where a thread that went on ends the page',
    'abcdef',
    'f',
    page('xe', 'e', { chainCount: 1 }),
    'xe',
    'e',
  ],
  ['drops a post that the server dropped', 'abcdef', 'f', page('abd', 'd'), 'abdef', 'f'],
])('a refresh %s', async (_what, held, cursor, next, rows, nextCursor) => {
  await open(page(held, cursor));
  await refreshed(next);
  expect(shown()).toBe(rows);
  expect(feed.store.get()).toMatchObject({ phase: 'resting', cursor: nextCursor });
  feed.operations.loadMore();
  // With a null cursor `loadMore` sends nothing, and the last path has no cursor to split at,
  // which gives undefined.
  expect(latest().path.split('cursor=')[1]).toBe(nextCursor ?? undefined);
});

it('keeps the place of a reader behind a page that a thread has left, and the thread about where it stands now', async () => {
  const first = page('tabcdef', 'f');
  first.posts[0].chainCount = 1;
  // Makes `e` and `f` an hour older than the rest. The thread `t` stood before the page's last row
  // but is not on the page, so it goes in front of the first older row, `e`, and after `d`, which
  // is of its own age.
  for (const each of first.posts.slice(5)) each.createdAt = '2026-05-20T10:00:00Z';
  await open(first);
  await refreshed(page('abc', 'c'));
  expect(shown()).toBe('abcdtef');
  expect((latest().body as HeldRows).rows.map(([id]) => id).join('')).toBe('dtef');
  await latest().answer({ gone: ['t'], changed: [] });
  expect(shown()).toBe('abcdef');
});

it('learns after a refresh what became of the rows behind its page', async () => {
  await open(page('abcdef', 'f'));
  await refreshed(page('xab', 'b'));
  expect(shown()).toBe('xabcdef');
  expect(latest().path).toBe('/api/mobile/feed/held?tab=friends&limit=30&q=&type=');
  expect((latest().body as HeldRows).rows.map(([id]) => id).join('')).toBe('cdef');
  const before = feed.store.get().rows;
  await latest().answer({ gone: ['d'], changed: [post('e', { body: 'Corrected' })] });
  const { rows } = feed.store.get();
  expect(shown()).toBe('xabcef');
  // `c` must be the very same row, since nothing was said about it, while `e` has been rebuilt
  // from the answer.
  expect([rows[3] === before[3], rows[4].body]).toEqual([true, 'Corrected']);

  await refreshed(page('xab', 'b'));
  // Kept before the query changes, because its answer comes only after the new tab's page. It
  // names `c`, which the new list also holds and must not lose.
  const late = latest();
  feed.operations.setQuery((query) => ({ ...query, tab: 'circle' }));
  await latest().answer(page('c'));
  await late.answer({ gone: ['c'], changed: [] });
  expect(shown()).toBe('c');
});

it.each([
  ['in its place', 'n', 'xabcnef', false],
  ['in its place, also for whoever deleted that here', 'n', 'xabcnef', true],
  ['once, where the newest page has it', 'a', 'xabcef', false],
])('shows a thread that has lost its first part %s', async (_where, next, rows, isOwn) => {
  await open(page('abcdef', 'f', { chainCount: 1 }));
  if (isOwn) announceRemoved('d');
  await refreshed(page('xab', 'b', { chainCount: 1 }));
  // `heirs` maps the post that now begins the thread to the one that was lost, so `n` can take the
  // place of `d` between `c` and `e`.
  await latest().answer({ gone: ['d'], changed: [post(next)], heirs: { [next]: 'd' } });
  expect(shown()).toBe(rows);
});

it('has the rows behind a page come anew before the addresses of their files end', async () => {
  await open(page('abcdef', 'f'));
  // Refreshes, reads the marks sent for `c` to `f`, and answers that nothing has changed.
  const marks = async () => {
    await refreshed(page('xab', 'b'));
    const { rows } = latest().body as HeldRows;
    await latest().answer({ gone: [], changed: [] });
    return rows.map(([, mark]) => mark);
  };
  const held = await marks();
  await vi.advanceTimersByTimeAsync(5 * 3_600_000);
  // A mark of -1 has the row sent anew. The answer to that question counts as fresh, so the next
  // one carries the former marks again.
  expect(await marks()).toEqual([-1, -1, -1, -1]);
  expect(await marks()).toEqual(held);
});

it('has older posts come anew whose author has another name or portrait by now', async () => {
  // The portrait's address is made from the name, so another name brings another portrait too.
  const by = (author: string, name: string) => ({
    authorId: author,
    name,
    avatarUrl: `/uploads/${name}.jpg`,
  });
  await open({
    ...page('', 'd'),
    posts: [post('a', by('s', 'Sara')), post('b', by('s', 'Sara')), post('c', by('o', 'Omar')), post('d')],
  });
  await refreshed({ ...page('', 'a'), posts: [post('a', by('s', 'Sara K.'))] });
  const { rows } = latest().body as HeldRows;
  // Only `b` shares its author with the refreshed `a` and still has the former name; `c` is by
  // someone else and `d` names no author.
  expect(rows.map(([id, mark]) => [id, mark === -1])).toEqual([
    ['b', true],
    ['c', false],
    ['d', false],
  ]);
});

// The first case has many rows and no `ties`; the second has few, but its refreshed page brings a
// `ties` value that the opening page lacked.
it.each([
  ['far below', 200, undefined],
  ['among which a new friend’s are missing', 40, '2026-05-20T11:30:00Z 0'],
])('lets go of rows %s for a reader at the top, and for no other', async (_what, count, ties) => {
  // Consecutive code points from one block give as many distinct ids of one character, so the
  // length of `shown` is the number of rows.
  const days = String.fromCharCode(...Array.from({ length: count }, (_, place) => 0x4e00 + place));
  await open(page(days, 'end'));
  const newest = { ...page(days.slice(0, 30), 'next'), ties };
  await refreshed(newest);
  await latest().answer({ gone: [], changed: [] });
  expect([shown().length, feed.store.get().cursor]).toEqual([count, 'end']);
  isAtTop = true;
  await refreshed(newest);
  expect([shown().length, feed.store.get().cursor]).toEqual([30, 'next']);
});

it('adds older pages once, and only posts that it does not hold', async () => {
  await open(page('abc', 'c 1'));
  feed.operations.loadMore();
  feed.operations.loadMore();
  // The opening page and one older page: the second `loadMore` finds the first still on its way.
  expect(asked).toHaveLength(2);
  expect(latest().path).toBe('/api/mobile/feed?tab=friends&limit=30&q=&type=&cursor=c%201');
  await latest().answer(page('cde'));
  expect(shown()).toBe('abcde');
  expect(feed.store.get()).toMatchObject({ phase: 'resting', cursor: null });
});

it('brings an older page after the refresh that came in between, and after a failure', async () => {
  await open(page('abc', 'c'));
  feed.operations.refresh();
  feed.operations.loadMore();
  await latest().answer(page('abc', 'c'));
  // The older page was wanted during the refresh and goes out only now, with the cursor that the
  // refresh left.
  expect(latest().path).toContain('cursor=c');
  await latest().answer(page('d', 'd'));
  expect(shown()).toBe('abcd');

  feed.operations.loadMore();
  await latest().answer({ error: 'The past is closed.' }, 422);
  // A failed reaction must neither fill the list's own error nor wipe out the one about older
  // posts.
  feed.operations.react('a', 'smile');
  await latest().answer({ error: 'This post is gone.' }, 404);
  expect(feed.store.get()).toMatchObject({
    error: null,
    olderError: 'The past is closed.',
    cursor: 'd',
  });
  await refreshed(page('xab', 'b'));
  // The refresh tries the failed older page again by itself, from the held cursor `d` and not from
  // the page's `b`.
  expect(latest().path).toContain('cursor=d');
  await latest().answer(page('e'));
  expect(shown()).toBe('xabcde');
  expect(feed.store.get().olderError).toBeNull();
});

it('keeps the very rows whose posts did not change', async () => {
  await open(page('abc', 'c'));
  const [a, b, c] = feed.store.get().rows;
  const next = page('abc', 'c');
  const comment = { id: 'd', name: 'Sami', body: 'Hello', createdAt: '2026-05-20T11:00:00Z' };
  // Only `b` differs from the held page, so only its row may be replaced.
  next.posts[1].recentComments = [comment];
  await refreshed(next);
  const { rows } = feed.store.get();
  expect([rows[0] === a, rows[1] === b, rows[2] === c]).toEqual([true, false, true]);

  const listener = vi.fn();
  feed.store.subscribe(listener);
  // The posts are 61 minutes old now and read as before, so nobody is told. An hour later they are
  // past two hours, and both the row and its comment change.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(listener).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(3_600_000);
  const aged = feed.store.get().rows;
  expect([aged[0].age, aged[1].comments[0].meta]).toEqual(['2h', '2h']);
});

it('drops the answer to a question that was replaced', async () => {
  await open();
  // Sent for the query without a text; its answer comes after the query has changed and must not
  // show.
  const first = asked[0];
  feed.operations.setQuery((query) => ({ ...query, text: 'قهوة' }));
  expect(latest().path).toContain(`q=${encodeURIComponent('قهوة')}`);
  await first.answer(page('abc'));
  expect(feed.store.get()).toMatchObject({ rows: [], phase: 'opening' });
  await latest().answer(page('q'));
  expect(shown()).toBe('q');
  // Neither the dropped page nor the one for a searched text may become the copy kept for the next
  // start.
  expect([...disk.held.keys()].some((file) => file.endsWith('feed.json'))).toBe(false);
});

it('shows a reaction at once and settles on what the server says', async () => {
  await open(page('ab', null, { reactions: [{ count: 2 }], viewerReaction: 'smile' }));
  // Read afresh each time, because the marks change without the row being replaced.
  const first = () => marked(feed.store.get().rows[0]);
  // Choosing the reaction one already has takes it back, so the count falls from 2 to 1. The
  // `laugh` that follows at once is ignored while that request is on its way.
  feed.operations.react('a', 'smile');
  feed.operations.react('a', 'laugh');
  expect(asked).toHaveLength(2);
  expect(latest()).toMatchObject({ path: '/api/mobile/posts/a/reactions', body: { reaction: 'smile' } });
  expect(first()).toMatchObject({ viewerReaction: undefined, reactionCount: 1 });
  await latest().answer({ reaction: null });
  expect(first()).toMatchObject({ viewerReaction: undefined, reactionCount: 1 });

  feed.operations.react('a', 'laugh');
  expect(first()).toMatchObject({ viewerReaction: 'laugh', reactionCount: 2 });
  await latest().answer({ error: 'This post is gone.' }, 404);
  // The refusal brings back what stood before `laugh`, not the `smile` the page came with.
  expect(first()).toMatchObject({ viewerReaction: undefined, reactionCount: 1 });
  await vi.waitFor(() =>
    expect(postingStatus.state()).toMatchObject({ kind: 'failed', message: 'This post is gone.' }),
  );
});

it('keeps a reaction over answers that may be older than it', async () => {
  await open(page('a'));
  const reaction = () => marked(feed.store.get().rows[0]).viewerReaction;
  feed.operations.react('a', 'heart');
  const reacting = latest();
  // This page knows nothing of the heart, but the reaction is still unanswered, so the page cannot
  // overrule it.
  await refreshed(page('a'));
  expect(reaction()).toBe('heart');

  feed.operations.refresh();
  // Begun before the reaction was confirmed, so its page may be older than the heart even though
  // it arrives later. Only a refresh begun afterwards may take the heart away.
  const begunBefore = latest();
  await reacting.answer({ reaction: 'heart' });
  await begunBefore.answer(page('a'));
  expect(reaction()).toBe('heart');
  await refreshed(page('a'));
  expect(reaction()).toBeUndefined();
});

it('is never shown as empty while it is asked for again', async () => {
  await open();
  await latest().answer({ error: 'The timeline is resting.' }, 422);
  expect(feed.store.get()).toMatchObject({ phase: 'resting', error: 'The timeline is resting.' });
  feed.operations.refresh();
  // With no rows to show, a refresh counts as opening again and clears the error.
  expect(feed.store.get()).toMatchObject({ phase: 'opening', error: null });
  await latest().answer(page('a'));
  expect(shown()).toBe('a');
});

it('draws no list again for a reaction', async () => {
  await open(page('ab'));
  const listener = vi.fn();
  feed.store.subscribe(listener);
  feed.operations.react('a', 'heart');
  await latest().answer({ reaction: 'heart' });
  expect(marked(feed.store.get().rows[0]).viewerReaction).toBe('heart');
  // Reactions are kept apart from the rows, so those who listen to the list hear nothing.
  expect(listener).not.toHaveBeenCalled();
});

it('paints the kept copy without a connection and loads once it is back', async () => {
  await saveCache('mona', 'feed', page('abc'));
  // The picture kept on the device takes the place of the address in the kept page.
  disk.held.set('file:/documents/zemb-offline/mona/cache/hero-avatar', 'picture');
  await open();
  expect(shown()).toBe('abc');
  expect(feed.store.get()).toMatchObject({
    phase: 'refreshing',
    cursor: undefined,
    hero: { name: 'Mona', avatar: 'file:/documents/zemb-offline/mona/cache/hero-avatar' },
  });
  // Each loss is followed by a second in which the next try can go out; after the third the feed
  // rests with an error.
  for (let tries = 0; tries < 3; tries += 1) {
    await latest().lose();
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect(feed.store.get()).toMatchObject({ phase: 'resting', error: expect.stringContaining('reach Zemb') });
  const before = asked.length;
  setOffline(false);
  // The return of the connection sends exactly one request, without the reader doing anything.
  expect(asked).toHaveLength(before + 1);
  await latest().answer(page('xabc'));
  expect(shown()).toBe('xabc');
});

it('begins with a copy that was read ahead, and is never empty until the server answers', async () => {
  await saveCache('mona', 'feed', page('abc'));
  feed = createFeed(await readKeptFeed('mona'));
  expect(feed.store.get()).toMatchObject({ phase: 'refreshing', hero: { name: 'Mona' } });
  // Collects each list shown from before the opening on, so even a brief empty one would appear
  // among them.
  const seen = new Set([shown()]);
  feed.store.subscribe(() => seen.add(shown()));
  close = feed.open('mona');
  await settle();
  await latest().answer(page('xab'));
  expect([...seen]).toEqual(['abc', 'xab']);
});

it('asks again after a post, though the kept copy was read after the first answer, which was empty', async () => {
  await saveCache('mona', 'feed', page('a'));
  let read = (_text: string) => {};
  // The disk was cleared before the test, so its only file is the kept copy.
  const [text] = [...disk.held.values()];
  // Holds back a single read until the test calls `read`, which lets the server's answer overtake
  // the disk.
  vi.spyOn(disk.files, 'readText').mockReturnValueOnce(
    new Promise((resolve) => {
      read = resolve;
    }),
  );
  await open(page(''));
  read(String(text));
  await settle();
  // An empty answer is still an answer: the copy that arrives late must not replace it.
  expect(shown()).toBe('');
  announcePosted();
  await latest().answer(page('b'));
  expect(shown()).toBe('b');
});

it('never paints the copy of somebody else', async () => {
  // Stored under Mona's account, yet the page inside names Omar, so the feed has to look at the
  // page's own user.
  await saveCache('mona', 'feed', { ...page('abc'), user: { id: 'omar', name: 'Omar' } });
  await open();
  expect(feed.store.get()).toMatchObject({ rows: [], phase: 'opening' });
});

it('follows what happens to posts elsewhere', async () => {
  await open(page('abcd', 'd'));
  announceRemoved('b');
  expect(shown()).toBe('acd');

  feed.operations.refresh();
  // Replaces the refresh under way with a request of its own, and the `refresh` after it adds
  // none, which makes three with the opening one.
  announceAudienceChanged();
  feed.operations.refresh();
  expect(asked).toHaveLength(3);
  await latest().answer(page('xa', 'a'));
  // The page reaches `a`, so an ordinary refresh would keep `cd` behind it; after a change of
  // audience these rows go too.
  expect(shown()).toBe('xa');
});

it('loads again when a post was published while a page was on its way', async () => {
  await open(page('a'));
  feed.operations.refresh();
  announcePosted();
  feed.operations.refresh();
  // The page on its way may lack the new post, so another is due, but only once this one is
  // answered. Its own answer then asks for nothing more.
  expect(asked).toHaveLength(2);
  await latest().answer(page('a'));
  expect(asked).toHaveLength(3);
  await latest().answer(page('na'));
  expect(shown()).toBe('na');
  expect(asked).toHaveLength(3);
});

it('leaves out posts about memberships', async () => {
  const first = page('ab');
  first.posts[0].kind = 'premium_activated';
  await open(first);
  expect(shown()).toBe('b');
});
