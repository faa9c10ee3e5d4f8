/*
 * Plays the lounge through its HTTP endpoint, on a fresh server for each test and with a clock
 * that the tests move themselves. A guest is signed in to the app only; a member has also logged
 * in to the lounge and so starts with 10 points, on which the sums below build. The store is
 * touched directly for privacy, blocks and a look at the login rows.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { LOG_IN_FIRST, LOUNGE, type LoungePost } from '@/lounge/loungeTypes';
import { TRIES_A_MINUTE } from '../account/tries';
import { clock, DAY, MINUTE } from '../base/clock';
import { sql } from '../base/sql';
import { DEMO_PASSWORD, type NewPerson } from '../demo/people';
import { startServer, type TestServer } from '../testing';

let server: TestServer;
beforeEach(async () => {
  server = await startServer();
});
afterEach(async () => {
  await server.stop();
  // The clock is shared by the tests of this file, so a day skipped in one would carry into the
  // next.
  clock.reset();
});

async function guest(username: string, details?: Partial<NewPerson>) {
  const { id, call } = await server.person(username, details);
  const act = (action: string, fields = {}) => call(`POST ${LOUNGE}`, { action, ...fields });
  const read = async (query = '') => (await call(`GET ${LOUNGE}?${query}`)).body;
  const bodies = async (query = '') => (await read(query)).posts.map(({ body }: LoungePost) => body);
  const login = (fields = {}) => act('login', { username, password: DEMO_PASSWORD, ...fields });
  async function publish(body: string, fields = {}): Promise<string> {
    await act('publish', { body, ...fields });
    // Publishing answers only ok, so the id is found by the body in the first page. Bodies must
    // differ within a test, and a reply gives undefined, as the main feed holds no replies.
    return (await read()).posts.find((post: LoungePost) => post.body === body)?.id;
  }
  return { id, call, act, read, bodies, login, publish };
}

async function member(username: string, details?: Partial<NewPerson>) {
  const person = await guest(username, details);
  await person.login();
  return person;
}

test('only one’s own name and password open it, for one sign-in, and no refusal is a 401', async () => {
  const [ada] = [await guest('ada'), await guest('bob')];
  // Both people have the same demo password, so the second try fails on the name alone.
  for (const wrong of [{ password: 'wrong' }, { username: 'bob' }])
    expect((await ada.login(wrong)).status).toBe(403);
  expect((await ada.act('publish', { body: 'Hi' })).body.error).toBe(LOG_IN_FIRST);
  // An at sign, capitals and an invisible direction mark do not keep the right name from matching.
  expect((await ada.login({ username: '@ADA\u200f' })).status).toBe(200);
  expect((await ada.read()).viewer).toEqual({ rank: 'user', canPin: false, canAuthor: false });

  // The same person signed in a second time has another session, which has no lounge login of its
  // own.
  const otherDevice = server.client();
  await otherDevice('POST /api/auth/sign-in/username', { username: 'ada', password: DEMO_PASSWORD });
  expect(await otherDevice(`GET ${LOUNGE}`)).toMatchObject({ status: 403, body: { error: LOG_IN_FIRST } });
  await ada.call(`DELETE ${LOUNGE}`);
  expect((await ada.read('view=me')).error).toBe(LOG_IN_FIRST);

  await ada.login();
  // Ending the app's session takes the lounge login with it, through the cascade on sessionId.
  expect((await ada.call('POST /api/auth/sign-out', {})).status).toBe(200);
  expect(await server.app.house.store.all(sql`SELECT 1 FROM loungeLogin`)).toEqual([]);
});

test('guessing is stopped for a minute', async () => {
  const ada = await guest('ada');
  await Promise.all(Array.from({ length: TRIES_A_MINUTE }, () => ada.login({ password: 'wrong' })));
  // Even the right password is refused once the tries of the minute are used up.
  expect((await ada.login()).status).toBe(429);
  await clock.advance(MINUTE);
  expect((await ada.login()).status).toBe(200);
}, 60_000);

test('what a member may not do is refused', async () => {
  const [ada, bob] = [await member('ada'), await member('bob')];
  const [own, id] = [await ada.publish('Mine'), await bob.publish('His')];
  // Ada has 10 points, so a stake of 11 is one too many, while a stake of -5 and a vote of 5
  // already fail the schema.
  const refused: [string, object, number][] = [
    ['pin', { id, pinned: true }, 403],
    ['delete', { id }, 403],
    ['key', { clue: 'c', answer: 'a' }, 403],
    ['drop', { command: 'x', clue: 'c', response: 'r' }, 403],
    ['vote', { id: own, value: 1 }, 403],
    ['vote', { id, value: 5 }, 400],
    ['publish', { body: 'Hi', stake: 11 }, 409],
    ['publish', { body: 'Hi', stake: -5 }, 400],
    ['publish', { body: ' ' }, 400],
    ['publish', { body: 'Hi', parentId: 'none' }, 404],
    ['run', { command: 'nothing' }, 404],
  ];
  for (const [action, fields, status] of refused) {
    expect([action, fields, (await ada.act(action, fields)).status]).toEqual([action, fields, status]);
  }
  expect((await ada.call(`GET ${LOUNGE}?view=key`)).status).toBe(403);

  const { store } = server.app.house;
  const leaders = async () => (await ada.read('view=top')).leaders.length;
  await store.run(sql`UPDATE user SET isPrivate = 1 WHERE id = ${bob.id}`);
  expect(await leaders()).toBe(1);
  await store.run(sql`UPDATE user SET isPrivate = 0 WHERE id = ${bob.id}`);
  expect(await leaders()).toBe(2);
  await store.run(sql`INSERT INTO block (userId, blockedId) VALUES (${bob.id}, ${ada.id})`);
  expect(await ada.bodies()).toEqual(['Mine']);
  expect(await leaders()).toBe(1);
  // A post hidden by a block is answered like one that does not exist.
  expect((await ada.act('vote', { id, value: 1 })).status).toBe(404);
});

test('a proven post stays and pays once; another vanishes with its stake', async () => {
  const ada = await member('ada');
  const id = await ada.publish('Good', { stake: 3 });
  await ada.publish('Poor', { stake: 5 });
  const voters = await Promise.all(['one', 'two', 'three', 'four', 'five'].map((name) => member(name)));
  for (const voter of voters) await voter.act('vote', { id, value: 1 });
  // Five votes made 5; changing a +1 to a -1 gives 5 - 1 - 1 = 3.
  expect((await voters[0].act('vote', { id, value: -1 })).body).toEqual({ vote: { score: 3, mine: -1 } });
  // Reaches 5 a second time, which must not pay again.
  await voters[0].act('vote', { id, value: 1 });

  await clock.advance(DAY);
  expect(await ada.bodies()).toEqual(['Good']);
  // Reading records no visit, so this login is what makes the second day count for the streak.
  await ada.login();
  // The stakes of 3 and 5 leave 2 points; the proof pays 5 + 2 * 3 = 11, which makes 13. The 5 on
  // the other post stay lost.
  expect(await ada.read('view=me')).toMatchObject({ points: 10 + 5 + 3 - 5, posts: 1, streak: 2 });
}, 60_000);

test('pages follow the pinned posts without gaps; a thread has no cursor', async () => {
  const root = await member('root_1', { role: 'management' });
  const id = await root.publish('0');
  // With the pinned one apart, 22 posts fill a page of 20 and leave 2 for the next.
  for (let count = 1; count <= 22; count++) await root.publish(String(count));
  await root.act('pin', { id, pinned: true });
  for (const body of ['a', 'b']) await root.publish(body, { parentId: id });

  const older = `before=${(await root.read()).nextCursor}`;
  const newestFirst = Array.from({ length: 22 }, (_, place) => String(22 - place));
  expect([...(await root.bodies()), ...(await root.bodies(older))]).toEqual(['0', ...newestFirst]);
  expect(await root.bodies(`id=${id}`)).toEqual(['0', 'b', 'a']);
  expect([(await root.read(older)).nextCursor, (await root.read(`id=${id}`)).nextCursor]).toEqual([
    undefined,
    undefined,
  ]);
});

test('hidden commands and the key pay each member once, and their author never', async () => {
  const [root, ada, bob] = [
    await member('root_1', { role: 'management' }),
    await member('ada'),
    await member('bob'),
  ];
  const drop = (command: string) => root.act('drop', { command, clue: 'Warm.', response: 'Hot.' });
  // Case does not tell two commands apart, help cannot be taken, and a command is a single word.
  expect(
    [await drop('Tea'), await drop('tea'), await drop('help'), await drop('two words')].map(
      ({ status }) => status,
    ),
  ).toEqual([200, 409, 409, 400]);
  await root.act('key', { clue: 'Red.', answer: 'Big Apple' });

  const finds = [];
  // Root wrote the command and earns nothing, ada finds it first, her second run pays nothing, and
  // bob comes later.
  for (const who of [root, ada, ada, bob]) {
    const { fresh, first } = (await who.act('run', { command: 'tea' })).body;
    finds.push([fresh, first]);
    await who.act('run', { command: 'bigapple' });
  }
  expect(finds).toEqual([
    [false, false],
    [true, true],
    [false, false],
    [true, false],
  ]);
  // Ada has 10 + 10 + 20 and bob 10 + 5 + 20; root_1 keeps the 10 of the welcome and is root by
  // role, not by points.
  expect((await ada.read('view=top')).leaders).toEqual([
    { username: 'ada', points: 40, rank: 'hacker' },
    { username: 'bob', points: 35, rank: 'hacker' },
    { username: 'root_1', points: 10, rank: 'root' },
  ]);
  expect(await ada.read('view=me')).toMatchObject({
    keys: 1,
    firsts: ['tea'],
    next: { name: 'wizard', at: 100 },
  });
  expect([await ada.read('view=drop'), await root.read('view=key')]).toEqual([
    { clue: 'Warm.', finders: 2 },
    { clue: 'Red.' },
  ]);
});
