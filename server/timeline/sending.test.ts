/*
 * Starts a server and drives it over its API as one author, to pin down what becomes of a post
 * sent again under the same idempotency key. Sends that belong together share the current value of
 * `key`, and the attempt header says which try it is, what it replaces and whether it went out by
 * itself. Between two sends a test may change or delete the post, as another device would. The
 * outcome is mostly read from the author's whole feed, so a doubled post shows as an extra entry.
 * The tests share one server and leave posts behind, so they compare with a feed read beforehand.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { OUT_ALREADY, TRY_HEADER } from '@/core/outgoing/key';
import { type Call, startServer, type TestServer } from '../testing';

const POSTS = '/api/mobile/posts';
const [cat, sea] = ['cat', 'sea'].map((name) => `/uploads/demo/posts/${name}.webp`);

let server: TestServer;
let ada: Call;
let adaId: string;
/**
 * Must go up before the first send of each scenario. Otherwise that send would count as another
 * try at the previous scenario's post.
 */
let key = 0;

beforeAll(async () => {
  server = await startServer();
  ({ call: ada, id: adaId } = await server.person('ada'));
  const { id: userId } = await server.person('bea');
  await server.befriend(adaId, userId);
  await ada('POST /api/mobile/friends', { action: 'star', userId });
});
afterAll(() => server.stop());

/**
 * `fields` is spread last and so overrides the defaults, the picture included. The attempt travels
 * in a header, apart from the post itself.
 */
const share = (body: string, attempt: string, fields: object = {}) =>
  ada(
    `POST ${POSTS}`,
    { idempotencyKey: `key-${key}`, kind: 'photo', audience: 'friends', imageUrl: cat, body, ...fields },
    { [TRY_HEADER]: attempt },
  );
const giveUp = async () => (await ada(`DELETE ${POSTS}?key=key-${key}`)).body;
/**
 * The feed in its own order, newest first, with the audience named only where it is not `friends`:
 * "Helo" or "Helo (inner_circle)".
 */
const shown = async () =>
  (await ada('GET /api/mobile/feed')).body.posts.map(
    ({ body, audience }: { body: string; audience: string }) =>
      audience === 'friends' ? body : `${body} (${audience})`,
  );

const GAME = { kind: 'post', audience: 'friends', targetType: 'game', targetId: '301' };

/** From another device, after the first try has arrived. */
const DEEDS: Record<string, (post: string) => Promise<unknown>> = {
  nothing: async () => {},
  deletion: (post) => ada(`DELETE ${post}`),
  correction: (post) => ada(`PATCH ${post}`, { body: 'Hello' }),
  'a narrower circle': (post) => ada(`PATCH ${post}`, { audience: 'inner_circle' }),
};

test('comments that were closed on another device stay closed when the words and the circle are corrected', async () => {
  key += 1;
  const { postId } = (await share('Helo', '1 replaces 1', { kind: 'post' })).body;
  await ada(`PATCH ${POSTS}/${postId}`, { commentsDisabled: true });
  // Leaves out `commentsDisabled` on purpose. `postStatements` writes that column anew on a
  // conflict, as false when nothing is given, so the closed state lasts only if the stored value
  // is handed on to it.
  const answer = await share('Hello', '2 replaces 1', { kind: 'post', audience: 'inner_circle' });
  expect(answer.body.postId).toBe(postId);
  const { post } = (await ada(`GET ${POSTS}/${postId}`)).body;
  expect(post).toMatchObject({ body: 'Hello', audience: 'inner_circle', commentsDisabled: true });
  await ada(`DELETE ${POSTS}/${postId}`);
});

test('a game that has ended since stays ended when the words about it are corrected, and a later one goes on', async () => {
  key += 1;
  const play = (words: string, attempt: string) => share(words, attempt, { ...GAME, imageUrl: undefined });
  const { postId } = (await play('Cravans', '1 replaces 1')).body;
  // With a key of its own this is a second post, and starting it ends the first game. A rewrite
  // replaces `details` as a whole, `playSessionActive` included, so correcting the first must not
  // set it going again.
  const later = (await ada(`POST ${POSTS}`, { ...GAME, idempotencyKey: 'later' })).body;
  await play('Caravans', '2 replaces 1');
  const isPlayed = async (id: string) => (await ada(`GET ${POSTS}/${id}`)).body.post.playSessionActive;
  expect([await isPlayed(postId), await isPlayed(later.postId)]).toEqual([false, true]);
  for (const id of [postId, later.postId]) await ada(`DELETE ${POSTS}/${id}`);
});

// Each row gives what happened in between, a label for the test's name, the words and attempt of
// the second send, and what then stands above the earlier posts. After a deletion, "1 byItself"
// brings nothing back, while "1" sent by hand puts "Helo" up again. "Bye" as "2" becomes a second
// post, but "Hello!" as "2 replaces" takes the place of the first. A correction made elsewhere
// outlasts "2 replaces byItself", and a narrowed circle stays narrow in every row.
test.each<[deed: keyof typeof DEEDS, what: string, words: string, string, left: string[]]>([
  ['nothing', 'goes out by itself', 'Helo', '1 byItself', ['Helo']],
  ['deletion', 'goes out by itself', 'Helo', '1 byItself', []],
  ['correction', 'goes out by itself', 'Helo', '1 byItself', ['Hello']],
  ['a narrower circle', 'goes out by itself', 'Helo', '1 byItself', ['Helo (inner_circle)']],
  ['nothing', 'is shared once more', 'Helo', '1', ['Helo']],
  ['deletion', 'is shared once more', 'Helo', '1', ['Helo']],
  ['a narrower circle', 'is shared once more', 'Helo', '1', ['Helo (inner_circle)']],
  ['deletion', 'waits to be shared once more', 'Helo', '2 byItself', ['Helo']],
  ['nothing', 'is used for other words', 'Bye', '2', ['Bye', 'Helo']],
  ['nothing', 'is corrected and corrected back', 'Helo', '2', ['Helo']],
  ['nothing', 'is corrected where it was written', 'Hello!', '2 replaces', ['Hello!']],
  ['deletion', 'is corrected where it was written', 'Hello!', '2 replaces', ['Hello!']],
  [
    'a narrower circle',
    'is corrected where it was written',
    'Hello!',
    '2 replaces',
    ['Hello! (inner_circle)'],
  ],
  ['nothing', 'waits with corrected words', 'Hello!', '2 replaces byItself', ['Hello!']],
  ['correction', 'waits with corrected words', 'Hello!', '2 replaces byItself', ['Hello']],
  ['nothing', 'waits with other words', 'Bye', '2 byItself', ['Bye', 'Helo']],
  ['nothing', 'is used for other words, corrected after a failure', 'Bye!', '3 replaces 2', ['Bye!', 'Helo']],
  ['nothing', 'waits with such words', 'Bye!', '3 replaces 2 byItself', ['Bye!', 'Helo']],
])('after %s, a post that had arrived unheard and %s', async (deed, _what, words, attempt, left) => {
  key += 1;
  const before = await shown();
  const first = await share('Helo', '1');
  // The second send never uses `first`, just as an app would that did not hear the answer. Only
  // the key ties the two together.
  await DEEDS[deed](`${POSTS}/${first.body.postId}`);
  // Photos uploaded anew have other addresses.
  const answer = await share(words, attempt, attempt.includes('byItself') ? { imageUrl: sea } : {});
  expect([answer.status, await shown()]).toEqual([200, [...left, ...before]]);
  // Sent twice by a poor connection.
  expect((await share(words, attempt)).body).toEqual(answer.body);
  // An equal answer does not yet show that nothing was added, so the feed is read once more.
  expect(await shown()).toEqual([...left, ...before]);
});

test('a photo that had arrived unheard and is shared once more stays one, though the app is closed over that', async () => {
  key += 1;
  const before = await shown();
  await share('Hello', '1 replaces 1');
  expect((await share('Hello', '2 replaces 2')).body).toMatchObject({ wasOut: true });
  // The same attempt number again, now with another picture address: neither may turn it into a
  // second post.
  await share('Hello', '2 replaces 2 byItself', { imageUrl: sea });
  expect(await shown()).toEqual(['Hello', ...before]);
});

// With "asks", the same words are answered with the post that is already out. Other words are
// refused with `OUT_ALREADY` and leave the feed alone, by hand or by itself. Once the first post
// is deleted there is nothing to mix up, and the same attempt goes through.
test('a writer who may take a second post for the first is asked, and only then', async () => {
  key += 1;
  const before = await shown();
  const { postId } = (await share('Helo', '1 replaces 1')).body;
  expect((await share('Helo', '2 replaces 2 asks')).body).toEqual({ postId, wasOut: true });
  for (const attempt of ['3 replaces 3 asks', '3 replaces 3 asks byItself'])
    expect((await share('Hello', attempt)).body.code).toBe(OUT_ALREADY);
  expect(await shown()).toEqual(['Helo', ...before]);
  await ada(`DELETE ${POSTS}/${postId}`);
  expect((await share('Hello', '3 replaces 3 asks')).status).toBe(200);
  expect(await shown()).toEqual(['Hello', ...before]);
});

// Changed words rewrite the post, so "Hello!" stands alone. Unchanged ones leave a deletion, a
// correction or a narrower circle as the other device made it.
test.each<[deed: keyof typeof DEEDS, words: string, left: string[]]>([
  ['nothing', 'Hello!', ['Hello!']],
  ['deletion', 'Helo', []],
  ['correction', 'Helo', ['Hello']],
  ['a narrower circle', 'Helo', ['Helo (inner_circle)']],
])('after %s, what an older app has left unsent goes out as “%s”', async (deed, words, left) => {
  key += 1;
  const before = await shown();
  const first = await share('Helo', '');
  await DEEDS[deed](`${POSTS}/${first.body.postId}`);
  await share(words, '1 replaces byItself', { imageUrl: sea });
  expect(await shown()).toEqual([...left, ...before]);
});

test('friends who were shut out on another device stay out when the words are corrected', async () => {
  const friend = await server.person('badr');
  await server.befriend(adaId, friend.id);
  const picked = { audience: 'lock', recipientIds: [friend.id] };
  const reads = async (id: string) => (await friend.call(`GET ${POSTS}/${id}`)).status;
  for (const way of ['replaces', 'replaces byItself']) {
    key += 1;
    const { postId } = (await share('Helo', '1', picked)).body;
    expect(await reads(postId)).toBe(200);
    // Names no recipients, which shuts the friend out. The sends below still list him in `picked`,
    // and `rewritePost` stores whatever recipients it is given, so the old list must not reach it.
    await ada(`PATCH ${POSTS}/${postId}`, { audience: 'lock' });
    // Two corrections in a row, since the second must not let him back in either. `way` and
    // `version` stand in the compared arrays so that a failure names its round.
    for (const version of [2, 3]) {
      await share(`Hello ${version}`, `${version} ${way}`, picked);
      expect([way, version, await reads(postId)]).toEqual([way, version, 404]);
    }
  }
});

test('earlier words that come late change nothing, and what was given up cannot come at all', async () => {
  const before = await shown();
  key += 1;
  await share('New words', '2');
  // A lower number than the one that has arrived is refused, so "Old words" cannot overwrite "New
  // words".
  expect((await share('Old words', '1')).body.code).toBe('GONE');
  expect(await shown()).toEqual(['New words', ...before]);
  const { postId, words } = await giveUp();
  expect(words).toBe('New words');
  await ada(`DELETE ${POSTS}/${postId}`);
  expect(await giveUp()).toEqual({});
  // Giving up closes the key for good: even a higher attempt number is refused.
  expect((await share('New words', '3')).body.code).toBe('GONE');

  key += 1;
  // Here the key is given up before anything has arrived under it. The answer is empty, yet it has
  // to be remembered, or the first try would still come through afterwards.
  expect(await giveUp()).toEqual({});
  expect((await share('Never', '1')).body.code).toBe('GONE');
  expect(await shown()).toEqual(before);
});
