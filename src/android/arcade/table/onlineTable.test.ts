/*
 * Plays `onlineTable` against a fake server that answers by method and path. A test usually reads
 * or acts, swaps an entry in `server.answers` to let the table move on, and then checks the `held`
 * store or the requests in `server.calls`. Timers and stubbed globals are shared by the tests, so
 * they are put back after each one. Two pure functions, `roomToHold` and `inLanguage`, are checked
 * directly.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fakeServer } from '@/core/fakes';
import { KEY_HEADER } from '@/core/outgoing/key';
import { sentence } from '@/design/sentence';
import { ended } from '../social/mafiaStory';
import { onlineTable, roomToHold } from './onlineTable';
import { type ArcadeRoom, inLanguage, ROOMS, type TableMove } from './room';

const TABLE = `${ROOMS}/ABCDEF`;

/**
 * The time stands both at the top and inside `matchTiming`, since the comparison of rooms has to
 * leave it out at every depth. With the default of 0, two calls with the same version give equal
 * rooms.
 */
const room = (version: number, serverNowMs = 0, more = {}) =>
  ({
    id: 'r1',
    version,
    status: 'playing',
    state: { phase: 'playing' },
    serverNowMs,
    matchTiming: { serverNowMs },
    ...more,
  }) as ArcadeRoom;

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// The held room has version 5. Versions are compared only within one id, so version 1 of `r2`
// still replaces it.
test.each([
  ['an older room', room(4), 'held'],
  ['the same room, later', room(5, 1500), 'held'],
  ['the same version with other content', room(5, 0, { status: 'finished' }), 'arrived'],
  ['a newer room', room(6), 'arrived'],
  ['another table', room(1, 0, { id: 'r2' }), 'arrived'],
] as const)('after %s', (_, arrived, kept) => {
  const held = room(5);
  // `toBe` asks for the very object, because an equal copy would count as a change to whoever
  // draws the room.
  expect(roomToHold(held, arrived)).toBe({ held, arrived }[kept]);
});

test('a move carries the held version; while it is on its way nothing else is sent', async () => {
  const server = fakeServer({
    [`GET ${TABLE}`]: { body: { room: room(3) } },
    [`POST ${TABLE}/action`]: { body: { room: room(4) } },
  });
  const table = onlineTable('ABCDEF');
  await table.read();
  // All three are called before anything is awaited. The first `play` sets `busy` before it gives
  // up control, so the second and the read find it set and return without a request.
  const sent = Promise.all([table.play({ action: 'roll' }), table.play({ action: 'roll' }), table.read()]);
  expect(table.held.get().busy).toBe(true);
  await sent;
  expect(server.calls.slice(1)).toEqual([
    { method: 'POST', path: `${TABLE}/action`, body: { action: 'roll', version: 3 } },
  ]);
  expect(table.held.get()).toEqual({ table: room(4), error: null, busy: false });
});

test('a move that is made again before the table has told of it is the same move, and every other a new one', async () => {
  const server = fakeServer({ [`GET ${TABLE}`]: { body: { room: room(3) } } });
  const send = vi.spyOn(globalThis, 'fetch');
  const table = onlineTable('ABCDEF');
  await table.read();
  server.answers[`GET ${TABLE}`] = { status: 404, text: '<html>' };
  // Each failed action is followed by a read, which fails as well here, so version 3 stays held.
  // Both rolls are then the same word, body and version, and share a key.
  for (const action of ['roll', 'roll', 'pass']) await table.play({ action });
  server.answers[`GET ${TABLE}`] = { body: { room: room(4) } };
  await table.read();
  await table.play({ action: 'pass' });
  // Reads carry no such header, and the empty array drops them from the list.
  const keys = send.mock.calls.flatMap(([, call]) => new Headers(call?.headers).get(KEY_HEADER) ?? []);
  // Keys differ from run to run, so each is replaced by the place where it first appears: the
  // second roll points back to 0. The last `pass` is new although its action is the same, because
  // version 4 is held by then.
  expect(keys.map((key) => keys.indexOf(key))).toEqual([0, 0, 2, 3]);
});

test("what a gateway says in the server's place is taken back once the table answers", async () => {
  fakeServer({
    [`GET ${TABLE}`]: { body: { room: room(4) } },
    [`POST ${TABLE}/action`]: { status: 504, text: '<html>' },
  });
  const table = onlineTable('ABCDEF');
  await table.play({ action: 'roll' });
  // The action reads the table itself before it sets its error, so the message outlives that read
  // and goes with the next one.
  expect(table.held.get().error).toMatch(/504/);
  await table.read();
  expect(table.held.get().error).toBeNull();
});

test('whoever found the table full does not read it over the match that they watch', async () => {
  const server = fakeServer({
    [`GET ${TABLE}`]: { body: { room: room(7, 0, { status: 'lobby' }) } },
    [`POST ${TABLE}/join`]: { status: 409, body: { error: 'This table is full.' } },
  });
  const table = onlineTable('ABCDEF');
  await table.join();
  await table.read();
  expect(table.held.get().error).toBe('This table is full.');
  // Two things change here: `mySeat` is null and the status is no longer `lobby`. Only both
  // together mark a viewer who watches, for whom even a refusal is cleared.
  server.answers[`GET ${TABLE}`] = { body: { room: room(8, 0, { mySeat: null }) } };
  await table.read();
  expect(table.held.get().error).toBeNull();
});

test.each([[['roll']], [['night_kill', 'night_kill']]])(
  'a match is given up also while %j is on its way',
  async (deeds) => {
    const answered = room(4, 0, { game: 'mafia', state: { phase: 'night' } });
    const server = fakeServer({ [`POST ${TABLE}/action`]: { body: { room: answered } } });
    const table = onlineTable('ABCDEF');
    // The forfeit has to wait in a loop. When the first `night_kill` ends, the second, which began
    // to wait earlier, goes out first and makes the table busy again.
    const all = [...deeds, 'forfeit'];
    await Promise.all(all.map((action) => table.play({ action })));
    expect(server.calls.map(({ body }) => (body as TableMove).action)).toEqual(all);
  },
);

test.each([
  ['night', [1, 3]],
  ['day', [1]],
])(
  'whoever thinks again by night while a choice is on its way is heard, if it is still night: %s',
  async (next, heard) => {
    // Both rooms have version 4. The answer still replaces the held room because its phase
    // differs, and that phase decides whether the waiting choice is sent.
    const at = (phase: string) => ({ body: { room: room(4, 0, { game: 'mafia', state: { phase } }) } });
    const server = fakeServer({ [`GET ${TABLE}`]: at('night'), [`POST ${TABLE}/action`]: at(next) });
    const table = onlineTable('ABCDEF');
    await table.read();
    // Seat 1 goes out at once while 2 and 3 wait. Seat 3 overwrites 2 as the last choice, so 2 is
    // dropped by night, and both are dropped by day.
    await Promise.all([1, 2, 3].map((targetSeat) => table.play({ action: 'night_kill', targetSeat })));
    expect(server.calls.slice(1).map(({ body }) => (body as TableMove).targetSeat)).toEqual(heard);
  },
);

test('a refusal shows over the room that is read again and again, until an action is taken', async () => {
  const server = fakeServer({
    [`GET ${TABLE}`]: { body: { room: room(7) } },
    [`POST ${TABLE}/join`]: { status: 409, body: { error: 'This table is full.' } },
    [`POST ${TABLE}/seat`]: { body: { room: room(8) } },
  });
  const table = onlineTable('ABCDEF');
  await table.join();
  await table.read();
  expect(table.held.get()).toEqual({ table: room(7), error: 'This table is full.', busy: false });
  await table.seat('add_bot', 1);
  expect(table.held.get().error).toBeNull();

  server.answers[`GET ${TABLE}`] = { status: 404, body: { error: 'There is no such table.' } };
  await table.read();
  expect(table.held.get().error).toBe('There is no such table.');
  // `mySeat` is not null in this room, so a 404 leaves it on the screen; the 403 below removes it
  // whoever is looking.
  expect(table.held.get().table).toEqual(room(8));
  server.answers[`GET ${TABLE}`] = { status: 403, body: { error: 'It has begun.' } };
  await table.read();
  expect(table.held.get()).toMatchObject({ table: null, error: 'It has begun.' });
  const visited = room(9, 0, { mySeat: null });
  server.answers[`GET ${TABLE}`] = { body: { room: visited } };
  await table.read();
  expect(table.held.get()).toMatchObject({ table: visited, error: null });
  // The same 404 as before now removes the table, because the held room has a null `mySeat`.
  server.answers[`GET ${TABLE}`] = { status: 404, body: { error: 'There is no such table.' } };
  await table.read();
  expect(table.held.get().table).toBeNull();
});

test("nobody reads that the phone's own move came too late", async () => {
  fakeServer({
    [`GET ${TABLE}`]: { body: { room: room(7) } },
    [`POST ${TABLE}/action`]: { status: 409, body: { error: 'The table has moved on.' } },
  });
  const table = onlineTable('ABCDEF');
  // The second argument marks a move that the phone makes by itself. Its refusal is swallowed, yet
  // the room is still read afterwards.
  await table.play({ action: 'move' }, true);
  expect(table.held.get()).toEqual({ table: room(7), error: null, busy: false });
  await table.play({ action: 'move' });
  expect(table.held.get().error).toBe('The table has moved on.');
});

test.each([
  ['night', 'night', ['Not now.', 'Not now.', null]],
  ['night', 'day', [null, null, null]],
  ['vote', 'night', ['Not now.', 'Not now.', null]],
])('what is told of a move that failed in the %s of a town, in the %s after it', async (then, next, told) => {
  // Only `Date` is faked, so real timers go on running while the test sets the clock that the
  // readable time is measured by.
  vi.useFakeTimers({ now: 0, toFake: ['Date'] });
  const at = (phase: string) => ({ body: { room: room(7, 0, { game: 'mafia', state: { phase } }) } });
  const server = fakeServer({
    [`GET ${TABLE}`]: at(then),
    [`POST ${TABLE}/action`]: { status: 409, body: { error: 'Not now.' } },
  });
  const table = onlineTable('ABCDEF');
  await table.read();
  server.answers[`GET ${TABLE}`] = at(next);
  await table.play({ action: 'cast_vote' });
  const first = table.held.get();
  const errors = [first.error];
  // The failure at 0 may be read until 4000. The read at 1500 leaves it alone, and the one at
  // exactly 4000 already clears it. From night to day nothing is told at all, so all three are
  // null.
  for (const time of [1500, 4000]) {
    vi.setSystemTime(time);
    await table.read();
    errors.push(table.held.get().error);
  }
  expect(errors).toEqual(told);
  expect(first).toMatchObject({ table: { state: { phase: next } }, busy: false });
});

test('a move that gets no answer is given up, and the table is followed again', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  fakeServer({ [`GET ${TABLE}`]: { body: { room: room(4) } }, [`POST ${TABLE}/action`]: 'silence' });
  const table = onlineTable('ABCDEF');
  // Not awaited yet: the answer never comes, and the faked clock moves only when the next line
  // advances it by the 8000 ms of `ACTION_LIMIT_MS`.
  const sent = table.play({ action: 'roll' });
  await vi.advanceTimersByTimeAsync(8000);
  await sent;
  expect(table.held.get()).toEqual({ table: room(4), error: expect.stringMatching(/too long/), busy: false });
  await table.read();
  expect(table.held.get().error).toBeNull();
});

test('a poll that brings nothing new redraws nothing', async () => {
  const server = fakeServer({ [`GET ${TABLE}`]: { body: { room: room(1) } } });
  const table = onlineTable('ABCDEF');
  await table.read();
  const first = table.held.get();
  server.answers[`GET ${TABLE}`] = { body: { room: room(1, 1500) } };
  await table.read();
  // The second room differs only in its server time, so the store must still hold the same object,
  // not merely an equal one.
  expect(table.held.get()).toBe(first);
});

test('a table is followed back to where it was in the backup of its server', async () => {
  const server = fakeServer({ [`GET ${TABLE}`]: { body: { room: room(5) } } });
  const table = onlineTable('ABCDEF');
  await table.read();
  // A lower version is accepted here because the held room did not change between the request and
  // its answer. Had it changed meanwhile, version 3 would count as overtaken.
  server.answers[`GET ${TABLE}`] = { body: { room: room(3) } };
  await table.read();
  expect(table.held.get().table).toEqual(room(3));
});

test("bots are called in the reader's language, in the story too, and people by their names", () => {
  // The second seat is a person whose name looks like a bot's: `isBot` decides, not the name.
  const seats = [
    { name: 'Bot 2', isBot: true },
    { name: 'Bot 1', isBot: false },
  ];
  const names = inLanguage(room(1, 0, { seats }), true).seats.map(({ name }) => name);
  expect(names).toEqual(['روبوت 2', 'Bot 1']);
  expect(sentence(ended('vote', 'Bot 2', 'doctor'), true)).toContain('روبوت 2');
});
