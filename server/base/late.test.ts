// The app's own `request` against the real server, over a line on which calls can be held back.
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { request } from '@/core/api';
import { CHOSEN_HEADER, KEY_HEADER } from '@/core/outgoing/key';
import { wait } from '@/core/time/wait';
import { type Call, startServer, type TestServer } from '../testing';
import { clock, DAY, HOUR, MINUTE } from './clock';

/**
 * Checks that what a person chose last holds, even if an earlier choice reaches the server after
 * it. The first two tests send through the app's own `request`, with `fetch` replaced by a line
 * that can hold calls back; the others state the moment of a choice in a header. There 200 means
 * that the choice counted and 409 that a later one stood in its way. One server and its three
 * people serve all tests, so what one test chooses is still there for the next; only `fetch` and
 * the clock are put back in between.
 */
const POSTS = '/api/mobile/posts';
const SETTINGS = '/api/mobile/settings';

let server: TestServer;
let ada: { id: string; call: Call };
let bob: typeof ada;
let cleo: typeof ada;

beforeAll(async () => {
  server = await startServer();
  [ada, bob, cleo] = [await server.person('ada'), await server.person('bob'), await server.person('cleo')];
  // The posts are for friends, so Ada and Bob could not read each other's without this. Cleo stays
  // a stranger.
  await server.befriend(ada.id, bob.id);
});
afterAll(() => server.stop());
afterEach(() => {
  vi.unstubAllGlobals();
  clock.reset();
});

const answerOf = async ({ call }: typeof ada, path: string) => (await call(`GET ${path}`)).body;
const publish = async ({ call }: typeof ada, key: string): Promise<string> => {
  const post = { idempotencyKey: key, kind: 'post', audience: 'friends', body: 'Hello' };
  return `${POSTS}/${(await call(`POST ${POSTS}`, post)).body.postId}`;
};

/** Ada's app reaches the server by this line. While it `holds`, calls stay on their way until `deliver`. */
function line() {
  const held: (() => void)[] = [];
  // `splice` empties the list as it delivers, so a second `deliver` sends nothing twice.
  const state = { holds: false, deliver: () => held.splice(0).map((go) => go()) };
  vi.stubGlobal('fetch', async (url: string, { method, body, headers }: RequestInit) => {
    // Looks at `holds` once, as a call sets out. Setting it to false lets new calls pass, while
    // those already held stay until `deliver`.
    if (state.holds) await new Promise<void>((go) => held.push(go));
    const { Origin: _, ...sent } = headers as Record<string, string>;
    const content = typeof body === 'string' ? JSON.parse(body) : undefined;
    // Only the path is passed on: a query in the address would be lost here.
    const { raw, status } = await ada.call(`${method} ${new URL(url).pathname}`, content, sent);
    return new Response(raw.body, { status, headers: { 'X-Zemb-Time': String(raw.headers['x-zemb-time']) } });
  });
  return state;
}

/**
 * `first` is held back while `next`, made after it, goes through. `shown` reads the outcome as
 * somebody would see it, and must give `holds` both before and after `first` is delivered.
 */
interface Case {
  address: string;
  first: object;
  next: object;
  shown(): Promise<unknown>;
  holds: unknown;
}

test('a choice that was stuck on its way does not undo the next one, whatever it is about', async () => {
  const [narrowed, reworded, liked] = [
    await publish(ada, 'narrowed'),
    await publish(ada, 'reworded'),
    await publish(bob, 'liked'),
  ];
  const { commentId } = (await ada.call(`POST ${liked}/comments`, { body: 'Hi' })).body;
  const cases: Case[] = [
    {
      address: `PATCH ${narrowed}`,
      first: { audience: 'friends' },
      next: { audience: 'lock' },
      // A locked post is gone for Bob, so the status tells. If the late `friends` counted, it
      // would be 200 again.
      shown: async () => (await bob.call(`GET ${narrowed}`)).status,
      holds: 404,
    },
    {
      address: `PATCH ${reworded}`,
      first: { body: 'Frist' },
      next: { body: 'First' },
      shown: async () => (await answerOf(bob, reworded)).post.body,
      holds: 'First',
    },
    {
      address: `POST ${liked}/comments/${commentId}`,
      first: { action: 'edit', body: 'Helo' },
      next: { action: 'edit', body: 'Hello' },
      shown: async () => (await answerOf(bob, liked)).comments[0].body,
      holds: 'Hello',
    },
    {
      address: `POST ${liked}/reactions`,
      first: { reaction: 'heart', value: true },
      next: { reaction: 'heart', value: false },
      shown: async () => (await answerOf(ada, liked)).post.viewerReaction,
      holds: null,
    },
    {
      address: `POST ${SETTINGS}`,
      first: { action: 'profile', input: { bio: 'Old' } },
      next: { action: 'profile', input: { bio: 'New' } },
      shown: async () => (await answerOf(ada, SETTINGS)).profile.bio,
      holds: 'New',
    },
    {
      address: 'POST /api/mobile/profiles/cleo',
      first: { action: 'unblock' },
      next: { action: 'block' },
      // Blocking Cleo makes one entry, and a late unblock would leave none. The block outlasts
      // this test; the one on friends below lifts it.
      shown: async () => (await answerOf(ada, '/api/mobile/friends')).blocked.length,
      holds: 1,
    },
  ];
  const choose = (address: string, body: object) => {
    const [method, path] = address.split(' ');
    return request(path, { method, body, again: true });
  };
  const shown = () => Promise.all(cases.map((each) => each.shown()));
  const wanted = cases.map(({ holds }) => holds);

  const ours = line();
  await request(SETTINGS);
  ours.holds = true;
  // Not awaited, as the held calls cannot end yet. `allSettled` takes up their rejections from the
  // start, so none goes unhandled in the meantime.
  const ends = Promise.allSettled(cases.map(({ address, first }) => choose(address, first)));
  // Lets the first choices reach the line while it still holds, and puts clear time between them
  // and the next ones.
  await wait(600);
  ours.holds = false;
  for (const { address, next } of cases) await choose(address, next);
  // The same check stands before and after `deliver`: first that the next choices took effect,
  // then that the late ones changed nothing.
  expect(await shown()).toEqual(wanted);

  ours.deliver();
  // Whoever still waits is told that it was not done.
  const reason = { message: 'Zemb is taking too long to answer. Check your connection and try again.' };
  expect(await ends).toMatchObject(cases.map(() => ({ status: 'rejected', reason })));
  expect(await shown()).toEqual(wanted);
});

test('what has a key of its own counts, also when it comes after the next one', async () => {
  const post = await publish(bob, 'answered');
  // The body serves as the key too, so the two comments have different keys and neither passes for
  // a repeat of the other.
  const say = (body: string) =>
    request(`${post}/comments`, {
      method: 'POST',
      body: { body },
      again: true,
      headers: { [KEY_HEADER]: body },
    });
  const ours = line();
  await request(SETTINGS);
  ours.holds = true;
  const first = say('One');
  await wait(600);
  ours.holds = false;
  await say('Two');
  ours.deliver();
  // Would throw if the late comment were refused, as the late choices are in the test before.
  await first;
  expect((await answerOf(bob, post)).comments).toHaveLength(2);
});

/** Answers the status of a choice that was made at a moment, as an app tells it. */
const chosen = async ({ call }: typeof ada, address: string, body?: object, moment?: number) =>
  (await call(address, body, moment ? { [CHOSEN_HEADER]: String(moment) } : {})).status;

test('what is about something else still counts, but for what would end it all', async () => {
  const post = await publish(ada, 'two things');
  const now = clock.now();
  expect(await chosen(ada, `PATCH ${post}`, { audience: 'lock' }, now)).toBe(200);
  // A minute older than the change of audience, but about another field, so both hold in the end.
  expect(await chosen(ada, `PATCH ${post}`, { commentsDisabled: true }, now - MINUTE)).toBe(200);
  // Deleting would take the newer choice of audience with it, so here being older is enough for a
  // 409.
  expect(await chosen(ada, `DELETE ${post}?thread=1`, undefined, now - MINUTE)).toBe(409);
  expect((await answerOf(ada, post)).post).toMatchObject({ audience: 'lock', commentsDisabled: true });

  const unblock = ({ id: userId }: typeof ada, moment: number) =>
    chosen(ada, 'POST /api/mobile/friends', { action: 'unblock', userId }, moment);
  // Address and action are the same and only `userId` differs: Bob's is a minute older than Cleo's
  // and still counts. The next line repeats Cleo's with the older moment and is refused.
  expect([await unblock(cleo, now), await unblock(bob, now - MINUTE)]).toEqual([200, 200]);
  expect(await unblock(cleo, now - MINUTE)).toBe(409);
});

test('older apps are taken as they come, and a clock that was wrong shuts nobody out', async () => {
  const write = (by: typeof ada, moment?: number) =>
    chosen(by, 'POST /api/mobile/profile/status', { mood: null, text: 'Hi', until: null }, moment);
  const now = clock.now();
  expect([await write(ada, now), await write(ada, now - MINUTE)]).toEqual([200, 409]);
  // Without a moment there is nothing to compare, so Ada's counts. Bob's is older than Ada's, but
  // each person has an order of their own.
  expect([await write(ada), await write(bob, now - MINUTE)]).toEqual([200, 200]);
  // A phone that was ahead, and then the server.
  expect([await write(ada, now + HOUR), await write(ada, now)]).toEqual([200, 200]);
  // The server takes a choice while its clock is a day ahead, and then the clock goes back. That
  // choice now lies in the future, and must not keep out one made at `now`.
  await clock.advance(DAY);
  expect(await write(ada, clock.now())).toBe(200);
  clock.reset();
  expect(await write(ada, now)).toBe(200);
});

test("two things at one address do not take each other for one, and what happened takes nobody's place", async () => {
  const now = clock.now();
  // Sends the later choice first and then one dated a minute before it. A second 200 means that
  // the two were not taken for the same thing.
  const both = async (address: string, later: object, earlier: object) => [
    await chosen(ada, address, later, now),
    await chosen(ada, address, earlier, now - MINUTE),
  ];
  // Here the action alone tells the two apart; below it is the field within `input`, and then the
  // token of the phone.
  const switches = ['shareCardUsername', 'showCircleAdds'].map((action) => ({ action, show: false }));
  expect(await both(`POST ${SETTINGS}`, switches[0], switches[1])).toEqual([200, 200]);
  const emptied = [{ consoles: [] }, { soccerTeams: [] }].map((input) => ({ action: 'profile', input }));
  expect(await both(`POST ${SETTINGS}`, emptied[0], emptied[1])).toEqual([200, 200]);
  const phones = ['one', 'two'].map((token) => ({ token, environment: 'fcm', appVersion: '1' }));
  expect(await both('POST /api/mobile/push-devices', phones[0], phones[1])).toEqual([200, 200]);
  // A visit is something that happened, not a choice that replaces another, so the older block
  // after it still counts.
  const visit = { action: 'visit', openingId: 'one' };
  expect(await both(`POST /api/mobile/profiles/${cleo.id}`, visit, { action: 'block' })).toEqual([200, 200]);
});

test('a request with thousands of fields holds up nobody', async () => {
  // About 0.9 MB of JSON, with 10,000 different names that end in `Id` as `userId` does. The
  // answer is 400, and what matters is how soon it comes.
  const names = Array.from({ length: 10_000 }, (_, index) => [`${index}Id`, 'x'.repeat(80)]);
  const begun = performance.now();
  expect(await chosen(ada, `POST ${SETTINGS}`, Object.fromEntries(names), clock.now())).toBe(400);
  expect(performance.now() - begun).toBeLessThan(2000);
});
