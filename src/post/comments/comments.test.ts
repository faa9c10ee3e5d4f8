/*
 * Tests the logic of comments without a screen: the order of a thread, the life of a draft, and
 * what is offered on a comment. Storage, browser and server are fakes; `fakeServer` takes answers
 * by method and path and records the calls, which the tests then compare. Several tests make two
 * drafts for the same post and user, as when a writer leaves and returns or has two tabs. A draft
 * takes part in such returns once `open` is called, and the function that this gives back ends it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { fakeBrowser, fakeServer, noConnection } from '@/core/fakes';
import { wait } from '@/core/time/wait';
import type { PostComment, PostDetail } from '../postDetail';
import { canSend, createCommentDraft } from './commentDraft';
import { commentOffers } from './commentOffers';
import { threadOrder } from './threadOrder';

/**
 * Vitest lifts `vi.mock` above the imports, so its factory can use just what `vi.hoisted` has made
 * before. The import is dynamic for the same reason.
 */
const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => ({ files: disk.files }));

// Many tests write under the same post `p` as the same user. Without an empty disk, words left by
// one would turn up in the next.
beforeEach(() => {
  fakeBrowser();
  disk.held.clear();
  changeAccount('mona');
});

/**
 * Post and comments share this moment, which the test of the edit window counts from.
 */
const WRITTEN = '2026-01-01T10:00:00.000Z';

/**
 * The name equals the id, so an addressee reads as an id in the expected lines. `more` is spread
 * last and can replace any default.
 */
const comment = (id: string, replyToCommentId?: string, more: Partial<PostComment> = {}): PostComment => ({
  id,
  name: id,
  body: `Words of ${id}`,
  createdAt: WRITTEN,
  replyToCommentId,
  ...more,
});

/**
 * One line for each entry: id, indent, then the addressee if one is shown. `trim` takes off the
 * space that is left without one, as in `R 0`.
 */
const lines = (comments: PostComment[]) =>
  threadOrder(comments).map(({ comment, indent, replyToName = '' }) =>
    `${comment.id} ${indent} ${replyToName}`.trim(),
  );

test('answers without answers stay next to their comment; those with answers follow, latest first', () => {
  // Each key answers its value. Under A, the answers A2 and A4 have none of their own and come
  // first, as listed; A3 and A1 have some and follow in reverse. All were written at the same
  // moment, so the place in the list stands for the time. The indent stops at 2, even for A3x,
  // which is three steps below R.
  const answers = { A: 'R', B: 'R', A1: 'A', A2: 'A', A3: 'A', A4: 'A', A1x: 'A1', A3x: 'A3' };
  const comments = [comment('R'), ...Object.entries(answers).map(([id, to]) => comment(id, to))];
  expect(lines(comments)).toEqual([
    'R 0',
    'A 1',
    'A2 2 A',
    'A4 2 A',
    'A3 2 A',
    'A3x 2 A3',
    'A1 2 A',
    'A1x 2 A1',
    'B 1 R',
  ]);
});

test('an answer to what is gone moves up, and a loop is left out', () => {
  // A answers a missing comment but names R as its parent, and so lands under R. B has no such
  // parent and becomes a root. X and Y answer each other, so no root leads to them.
  const underRoot = comment('A', 'gone', { parentCommentId: 'R' });
  expect(
    lines([comment('R'), comment('B', 'gone'), underRoot, comment('X', 'Y'), comment('Y', 'X')]),
  ).toEqual(['R 0', 'A 1', 'B 0']);
});

test('answering ends an edit, so that the answer is not saved over the edited comment', async () => {
  const { calls } = fakeServer({ 'POST /api/mobile/posts/p/comments': {} });
  const draft = createCommentDraft('p', 'mona');
  draft.editComment(comment('mine'));
  draft.reply(comment('theirs'));
  // The edited words “Words of mine” are gone from the field. An answer takes up the words set
  // aside by the edit, and here there were none.
  expect(draft.store.get().text).toBe('');
  draft.type(' Agreed ');
  await draft.send();
  expect(calls).toEqual([
    {
      method: 'POST',
      path: '/api/mobile/posts/p/comments',
      body: { body: 'Agreed', parentCommentId: 'theirs', requestId: expect.any(String) },
    },
  ]);
  // The addressee goes with the sent answer, so the next words are a plain comment.
  expect(draft.store.get().purpose).toEqual({ kind: 'comment' });
});

test('an attachment does not make an emptied edit sendable, and waits until the edit is saved', async () => {
  const { calls } = fakeServer({
    'POST /api/mobile/posts/p/comments/mine': {},
    'POST /api/mobile/posts/p/comments': {},
  });
  const draft = createCommentDraft('p', 'mona');
  // The id is a web address, which is why the sticker goes out as `gifUrl` below.
  draft.attach({
    sticker: { id: 'https://zemb.example/gifs/hug.gif', kind: 'user', label: 'Hug', locked: false },
  });
  draft.editComment(comment('mine'));
  // Trims to nothing, and during an edit the sticker does not count.
  draft.type(' ');
  expect(canSend(draft.store.get())).toBe(false);
  draft.type('Better');
  await draft.send();
  // The saved edit has given way to a new comment with no text; the waiting sticker alone makes it
  // sendable.
  expect(canSend(draft.store.get())).toBe(true);
  await draft.send();
  expect(calls.map(({ body }) => body)).toEqual([
    { action: 'edit', body: 'Better' },
    { body: '', gifUrl: 'https://zemb.example/gifs/hug.gif', requestId: expect.any(String) },
  ]);
});

test('a failed send keeps everything', async () => {
  // No path has an answer here, so the send must reject. The comparison below takes in the whole
  // draft, the addressee too.
  fakeServer({});
  const draft = createCommentDraft('p', 'mona');
  draft.reply(comment('theirs'));
  draft.type('Hello');
  const before = draft.store.get();
  await expect(draft.send()).rejects.toThrow();
  expect(draft.store.get()).toEqual(before);
});

test('words typed while a comment is on its way, or set aside for an edit, stay', async () => {
  fakeServer({ 'POST /api/mobile/posts/p/comments': {}, 'POST /api/mobile/posts/p/comments/mine': {} });
  const draft = createCommentDraft('p', 'mona');
  draft.type('Hi');
  // Not awaited, so that the next words and the edit happen while the comment is under way.
  const sending = draft.send();
  draft.type('And you?');
  draft.editComment(comment('mine'));
  await sending;
  // The arrival of “Hi” must not disturb the edit that began meanwhile. “And you?” is set aside
  // and returns once that edit is saved.
  expect(draft.store.get()).toMatchObject({ purpose: { kind: 'commentEdit' }, text: 'Words of mine' });
  await draft.send();
  expect(draft.store.get()).toMatchObject({ purpose: { kind: 'comment' }, text: 'And you?' });
});

test.each([
  ['haha yes', 'haha no'],
  ['😂', '😂'],
])('%j leaves the field as it goes out, and %j after it is a comment of its own', async (...texts) => {
  // Once with a server that answers and once with a lost connection, each under a post of its own
  // so that the rounds do not mix.
  for (const arrives of [true, false]) {
    const place = `/api/mobile/posts/${arrives}/comments`;
    const server = fakeServer({ [`POST ${place}`]: arrives ? {} : noConnection });
    const draft = createCommentDraft(String(arrives), 'mona');
    const close = draft.open();
    draft.type(texts[0]);
    // The failure is expected in the second round; left uncaught, it would fail the test at `await
    // sending`.
    const sending = draft.send().catch(() => {});
    expect(draft.store.get().text).toBe('');
    draft.type(texts[1]);
    await sending;
    server.answers[`POST ${place}`] = {};
    await draft.send();
    const sent = server.calls.filter(({ path, method }) => path === place && method === 'POST');
    expect(sent.map(({ body }) => (body as { body: string }).body)).toEqual(texts);
    // Two ids even for the same text: “😂” sent twice is two comments, not one repeated.
    expect(new Set(sent.map(({ body }) => (body as { requestId: string }).requestId)).size).toBe(2);
    // What had failed comes back once there is room.
    expect(draft.store.get().text).toBe(arrives ? '' : texts[0]);
    close();
  }
});

test('a comment that failed after its writer had left is there again, and stays one comment', async () => {
  const server = fakeServer({ 'POST /api/mobile/posts/p/comments': noConnection });
  const draft = createCommentDraft('p', 'mona');
  draft.reply(comment('theirs'));
  draft.type('Helo');
  await expect(draft.send()).rejects.toThrow();

  // Both drafts are open at once, like two tabs on the same post.
  const later = createCommentDraft('p', 'mona');
  const closings = [draft, later].map(({ open }) => open());
  await vi.waitFor(() =>
    expect(later.store.get()).toMatchObject({ purpose: { replyTo: { id: 'theirs' } }, text: 'Helo' }),
  );
  server.answers['POST /api/mobile/posts/p/comments'] = {};
  later.type('Hello');
  await later.send();
  const posts = server.calls.filter(({ method }) => method === 'POST');
  const [first, second] = posts.map(({ body }) => body as { requestId: string });
  // The corrected text goes out with the `requestId` of the failed try and the same parent, so it
  // is still the one comment.
  expect(second).toEqual({ ...first, body: 'Hello' });
  // The field of another tab, where the failed words stood too, is free again.
  expect([draft, later].map(({ store }) => store.get().text)).toEqual(['', '']);

  draft.type('And you?');
  await draft.send();
  const third = server.calls.at(-1)?.body as typeof first;
  // A comment begun after that must get an id of its own.
  expect(third.requestId).not.toBe(first.requestId);
  for (const close of closings) close();
});

test('a comment that fails once its writer is back returns to the field, after an edit', async () => {
  for (const isEditing of [false, true]) {
    // Replaced by the `reject` of the pending request once `fetch` runs. Until then it does
    // nothing, so the test waits for the call before it fails it.
    let fail = (_failure: Error) => {};
    const fetch = vi.fn(() => new Promise((_resolve, reject) => (fail = reject)));
    vi.stubGlobal('fetch', fetch);
    const left = createCommentDraft(`p ${isEditing}`, 'mona');
    left.type('Late');
    const sending = left.send();
    const back = createCommentDraft(`p ${isEditing}`, 'mona');
    const close = back.open();
    if (isEditing) back.editComment(comment('mine'));
    await vi.waitFor(() => expect(fetch).toHaveBeenCalled());
    fail(noConnection);
    await expect(sending).rejects.toThrow();
    // An open edit is not overwritten by the failed words. They wait, and `cancel` frees the field
    // for them.
    expect(back.store.get().text).toBe(isEditing ? 'Words of mine' : 'Late');
    if (isEditing) back.cancel();
    await vi.waitFor(() => expect(back.store.get().text).toBe('Late'));
    close();
  }
});

test.each(['', 'By the sea'])(
  'a changed post that was left half-way is saved later, and leaves “%s”',
  async (aside) => {
    const server = fakeServer({ 'PATCH /api/mobile/posts/p': {} });
    const left = createCommentDraft('p', 'mona');
    const leave = left.open();
    // Written before the edit, so it becomes the words set aside; the empty case checks that
    // nothing turns up in their place.
    left.type(aside);
    left.editPost('Evening');
    left.type('Night');
    leave();
    // Leaves time between the closing and the return, so that the second draft starts from what
    // the first has left.
    await wait(50);
    const back = createCommentDraft('p', 'mona');
    const close = back.open();
    // The edit comes back as “Night”, not as the post's “Evening”, and it can be sent without
    // choosing it again.
    await vi.waitFor(() => expect(back.store.get().text).toBe('Night'));
    await back.send();
    expect(server.calls.at(-1)?.body).toEqual({ body: 'Night' });
    expect(back.store.get()).toMatchObject({ purpose: { kind: 'comment' }, text: aside });
    close();
  },
);

test('a post hears of a comment that arrives once its writer is back, but not of its own', async () => {
  let answer = (_answer: Response) => {};
  vi.stubGlobal('fetch', () => new Promise<Response>((resolve) => (answer = resolve)));
  const left = createCommentDraft('p', 'mona');
  left.type('Late');
  const sending = left.send();
  const back = createCommentDraft('p', 'mona');
  const refresh = vi.fn();
  // `open` takes what to call when a comment arrives. The draft that sends has its own answer and
  // must not be called; the other is called once.
  const closings = [left.open(vi.fn(() => expect.unreachable())), back.open(refresh)];
  // The answer is given anew at each try, because before `fetch` runs `answer` does nothing.
  // Repeats do no harm, as a promise settles once.
  await vi.waitFor(() => {
    answer(Response.json({}));
    expect(refresh).toHaveBeenCalledOnce();
  });
  await sending;
  for (const close of closings) close();
});

test('one edits one’s own comment for a quarter of an hour, and only the team answers under a broadcast', () => {
  const post = { id: 'p', kind: 'post', createdAt: WRITTEN, body: '', reactions: [] };
  const detail: PostDetail = { post, viewerId: 'me', comments: [], threadsUnlocked: true };
  // The offers for the viewer's own comment, `time` milliseconds after it was written.
  const after = (time: number, within = detail, features = {}) =>
    commentOffers(comment('c', undefined, { userId: 'me' }), within, features, Date.parse(WRITTEN) + time);
  // The window is 900 000 milliseconds, or 15 minutes, and its end is outside: one millisecond
  // less still allows the edit.
  expect(after(899_999)).toMatchObject({ edit: true, reply: true, remove: true, report: false });
  expect(after(900_000).edit).toBe(false);
  expect(after(0, detail, { comment_editing: false }).edit).toBe(false);
  // `threadsUnlocked` is still true here, yet under a broadcast it does not count. Being on the
  // team does.
  const broadcast = { ...detail, post: { ...post, isBroadcast: true } };
  expect([after(0, broadcast).reply, after(0, { ...broadcast, viewerIsTeam: true }).reply]).toEqual([
    false,
    true,
  ]);
});
