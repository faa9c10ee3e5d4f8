// The app's own `request` against the real server, over a line on which calls can be held back.
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { CHOICE_HEADER } from '@/core/outgoing/key';
import { sendThreadAction } from '@/messages/state/sendThreadAction';
import type { VoteValue } from '@/post/postDetail';
import { sendChange } from '@/post/sendChange';
import { sendFriendsAction, sendProfileAction } from '@/profile/sendAction';
import { createTyped } from '@/settings/form/typed';
import { sendTitleAction } from '@/watching/title/sendAction';
import { type Call, startServer, type TestServer } from '../testing';

const CHATS = '/api/mobile/messages';
const POSTS = '/api/mobile/posts';
const SETTINGS = '/api/mobile/settings';
const SHOW = '/api/mobile/titles/show/203';

let server: TestServer;
let ada: { id: string; call: Call };
let bob: typeof ada;

beforeAll(async () => {
  server = await startServer({ testDoor: true });
  [ada, bob] = [await server.person('ada'), await server.person('bob')];
  // Cleo is there to be blocked, so that Ada's tie to Bob stays whole for the stories that need
  // it.
  await server.person('cleo');
  await server.befriend(ada.id, bob.id);
});
afterAll(() => server.stop());
// `line` replaces the global `fetch`, which would otherwise outlast its test.
afterEach(() => void vi.unstubAllGlobals());

const answerOf = async ({ call }: typeof ada, path: string) => (await call(`GET ${path}`)).body;
/**
 * Gives the address of the new post, not its id. Each post needs a key of its own, or the server
 * takes it for an earlier one sent again. `more` comes last, so it can replace the audience.
 */
const publish = async ({ call }: typeof ada, key: string, more = {}): Promise<string> => {
  const post = { idempotencyKey: key, kind: 'post', audience: 'friends', body: 'Hello', ...more };
  return `${POSTS}/${(await call(`POST ${POSTS}`, post)).body.postId}`;
};

/** Ada's app reaches the server by this line. While it `holds`, each call waits to be let go. */
function line() {
  // The test gets this very object: it flips `holds` while calls are under way, and each entry in
  // `held` lets one call go.
  const state = { holds: false, held: [] as (() => void)[] };
  vi.stubGlobal('fetch', async (url: string, { method, body, headers }: RequestInit) => {
    // Looked at once, as a call comes in: setting `holds` back to false lets new calls pass but
    // frees none that already wait.
    if (state.holds) await new Promise<void>((go) => state.held.push(go));
    const { Origin: _, ...sent } = headers as Record<string, string>;
    const content = typeof body === 'string' ? JSON.parse(body) : undefined;
    // Only the path goes on, so a query would be lost, and each call is made as Ada.
    const { raw, status } = await ada.call(`${method} ${new URL(url).pathname}`, content, sent);
    return new Response(raw.body, { status, headers: { 'X-Zemb-Time': String(raw.headers['x-zemb-time']) } });
  });
  return state;
}

test('a choice that was stuck on its way does not undo the next one, and its sender hears of no failure', async () => {
  const post = await publish(ada, 'narrowed');
  const poll = await publish(bob, 'poll', { audience: 'everyone', pollOptions: ['Tea', 'Coffee'] });
  const { commentId } = (await bob.call(`POST ${poll}/comments`, { body: 'Milk' })).body;
  const talk = { members: ['ada', 'bob'], lines: [{ by: 'bob', body: 'Hi' }] };
  const { threadId } = (await ada.call('POST /test/conversation', talk)).body;
  // Saving a page takes a way to settle a clash with another device. None may arise here, so being
  // asked is a failure.
  const decide = () => Promise.reject(new Error('No other device has written anything.'));
  // Each story makes two choices about one thing, written as strings that `choose` turns into what
  // its request takes. `holds` is what `shown` gives once the second has won, and it differs from
  // what the first would leave.
  const stories = [
    {
      choose: (audience: string) => sendChange(post, { audience: audience as 'lock' }, 'PATCH'),
      values: ['friends', 'lock'],
      // Bob has to be the one who looks: a post that is locked answers him with 404, while its
      // writer can still open it.
      shown: async () => (await bob.call(`GET ${post}`)).status,
      holds: 404,
    },
    {
      choose: (index: string) => sendChange(`${poll}/social`, { action: 'vote', optionIndex: Number(index) }),
      values: ['0', '1'],
      shown: async () => (await answerOf(ada, `${poll}/social`)).poll.myVote,
      holds: 1,
    },
    {
      choose: (value: string) =>
        sendChange(`${poll}/votes`, { value: Number(value) as VoteValue, commentId }),
      values: ['1', '-1'],
      shown: async () => (await answerOf(ada, poll)).votes.comments[commentId].mine,
      holds: -1,
    },
    {
      choose: (value: string) =>
        sendChange(`${poll}/comments/${commentId}`, { action: 'like', value: value === 'yes' }),
      values: ['yes', 'no'],
      // A like that was taken back leaves this field out instead of making it false, so the story
      // holds undefined.
      shown: async () => (await answerOf(ada, poll)).comments[0].likedByViewer,
      holds: undefined,
    },
    {
      choose: (wish: string) =>
        sendThreadAction(`${CHATS}/${threadId}`, { action: 'pin', pinned: wish === 'yes' }),
      values: ['yes', 'no'],
      shown: async () => (await answerOf(ada, CHATS)).threads[0].pinned,
      holds: false,
    },
    {
      choose: (action: string) => sendProfileAction('cleo', { action: action as 'block' }),
      values: ['unblock', 'block'],
      // Blocking is the second choice here: a late `unblock` that still took effect would bring
      // the count from 1 back to 0.
      shown: async () => (await answerOf(ada, '/api/mobile/friends')).blocked.length,
      holds: 1,
    },
    {
      choose: (action: string) => sendFriendsAction({ action: action as 'star', userId: bob.id }),
      values: ['star', 'unstar'],
      shown: async () => (await answerOf(ada, '/api/mobile/friends')).friends[0].starred,
      holds: false,
    },
    {
      choose: (wish: string) => sendProfileAction('bob', { action: 'follow', value: wish === 'yes' }),
      values: ['yes', 'no'],
      shown: async () => (await answerOf(ada, '/api/mobile/profiles/bob')).profile.isFollowing,
      holds: false,
    },
    {
      choose(bio: string) {
        // A new page for each choice, so that nothing typed for the first is left over in the
        // second.
        const page = createTyped();
        page.type('bio', bio, '');
        return page.save(decide);
      },
      values: ['Old', 'New'],
      shown: async () => (await answerOf(ada, SETTINGS)).profile.bio,
      holds: 'New',
    },
    {
      choose: (status: string) => sendTitleAction(SHOW, { action: 'status', status: status as 'completed' }),
      values: ['completed', 'watchlist'],
      shown: async () => (await answerOf(ada, SHOW)).state.status,
      holds: 'watchlist',
    },
  ];
  const shown = () => Promise.all(stories.map((each) => each.shown()));
  const wanted = stories.map(({ holds }) => holds);

  const ours = line();
  ours.holds = true;
  const stuck = Promise.all(stories.map(({ choose, values }) => choose(values[0])));
  // All the first calls must be waiting before the line opens. One that came later would pass at
  // once, with nothing to overtake it.
  await vi.waitFor(() => expect(ours.held).toHaveLength(stories.length));
  ours.holds = false;
  // These must end while the first ones are still stuck, so the app may not queue a choice behind
  // the one before it.
  for (const { choose, values } of stories) await choose(values[1]);
  expect(await shown()).toEqual(wanted);

  for (const go of ours.held) go();
  // A sender that rejects because its choice was overtaken fails the test here.
  await stuck;
  expect(await shown()).toEqual(wanted);
});

test('only choices of one running app about one thing are put in order, and each may come twice', async () => {
  const post = await publish(ada, 'ordered');
  const address = `PATCH ${post}`;
  // Expects 200 for an overtaken choice as well: that it changed nothing shows in the audience,
  // which is read back and returned.
  const choose = async (audience: string, choice?: string) => {
    expect((await ada.call(address, { audience }, choice ? { [CHOICE_HEADER]: choice } : {})).status).toBe(
      200,
    );
    return (await answerOf(ada, post)).post.audience;
  };
  expect(await choose('lock', '2 phone audience')).toBe('lock');
  // 1 arrives after 2, from the same app and about the same thing, so it is passed over and `lock`
  // stays.
  expect(await choose('friends', '1 phone audience')).toBe('lock');
  // The same again, another device, another thing, the next choice, and an app that does not tell.
  const counts = ['2 phone audience', '1 tablet audience', '1 phone words', '3 phone audience', undefined];
  for (const [index, choice] of counts.entries()) {
    // The two take turns, starting from the `lock` above, so each choice differs from what stands
    // before it, and one that was passed over would show.
    const audience = index % 2 ? 'lock' : 'friends';
    expect(await choose(audience, choice)).toBe(audience);
  }
  // A choice that is refused must not count as the newest. Had 5 been noted here, the 4 below
  // would come too late and `friends` would stay.
  const refused = await ada.call(address, { audience: 'nobody' }, { [CHOICE_HEADER]: '5 phone audience' });
  expect(refused.status).toBe(400);
  expect(await choose('lock', '4 phone audience')).toBe('lock');
});
