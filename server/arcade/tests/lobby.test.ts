/*
 * Exercises the arcade's tables from outside, through the same requests that a phone sends:
 * opening, finding, seating, starting, listing, posting, blocking and leaving. The tests share one
 * club of named, signed-in people. Most of them stage a table in the state they need, let one
 * person act, and then look at the answer and at what somebody else now sees. Time passes where a
 * test advances the shared clock, so limits of hours or days are crossed at once. The last test
 * starts a server of its own, because it needs the demo's data.
 */
import { expect, test } from 'vitest';
import type { WaterTowerView } from '@/android/arcade/social/waterTowerView';
import { type ArcadeRoom, ROOMS } from '@/android/arcade/table/room';
import { clock, DAY, HOUR, MINUTE, SECOND } from '../../base/clock';
import { sql } from '../../base/sql';
import { DEMO_PASSWORD } from '../../demo/people';
import { seedDemo } from '../../demo/seed';
import { switchFeature } from '../../settings/settings';
import { startServer } from '../../testing';
import { DEMO_STORYTELLER } from '../demo';
import { STORYTELLER_SWITCH } from '../lobby';
import { KEPT_FOR } from '../table';
import { NAMES, openClub } from './club';

/**
 * `ask` gives the whole answer with its status, for requests that may be refused, while `room`
 * gives the room itself. Both take paths below the rooms endpoint, whereas the clients in `calls`
 * take the full path.
 */
const { ask, room, stage, calls, ids, balances, server } = openClub();

/**
 * Keeps the order in which the server lists the tables, so a comparison with `toEqual` checks the
 * order as well as the choice.
 */
const listed = async (name: string) => (await ask(name, 'GET')).body.rooms.map(({ id }: ArcadeRoom) => id);
/**
 * The index is written out because seats are not renumbered: '0 ali', '2 reem' tells that seat 1
 * is empty.
 */
const seatsOf = ({ seats }: ArcadeRoom) => seats.map(({ seatIndex, name }) => `${seatIndex} ${name}`);

test('a table is opened, found by its code, arranged and started', async () => {
  const opened = await room('ali', 'POST', { game: 'dominoes', maxPlayers: 4, mode: 'all_fives' });
  const { id, code } = opened;
  expect(code).toMatch(/^[A-Z]{6}$/);
  expect(opened).toMatchObject({ canStart: true, activeSeats: [0, 1, 2, 3], state: { mode: 'all_fives' } });
  expect(opened.shareUrl).toMatch(new RegExp(`^http.+/arcade/room/${id}$`));
  // Somebody who has only looked the table up holds no seat yet, so joining is offered and
  // starting is not.
  expect(await room('nour', `GET /${code}`)).toMatchObject({
    id,
    mySeat: null,
    canJoin: true,
    canStart: false,
  });

  // People paste the whole invitation. The code stands between invisible direction marks, and
  // ARCADE is itself a word of six capitals, so taking the first word that looks like a code would
  // find no table.
  const pasted = encodeURIComponent(`JOIN MY ZEMB ARCADE TABLE: \u2068${code}\u2069.`);
  expect(await room('nour', `GET /${pasted}`)).toMatchObject({ id });

  await room('nour', `POST /${code}/join`);
  // Moving to seat 3 leaves 1 and 2 free for the bots. Once the bot in seat 1 is gone again, there
  // is a gap in the middle.
  await room('nour', `POST /${code}/seat`, { action: 'move', seatIndex: 3 });
  for (const seatIndex of [1, 2]) await room('ali', `POST /${id}/seat`, { action: 'add_bot', seatIndex });
  await room('ali', `POST /${id}/seat`, { action: 'remove_bot', seatIndex: 1 });
  // Without `fillBots` the gap stays, and the match must run over seats 0, 2 and 3 instead of
  // counting three players from 0.
  const started = await room('ali', `POST /${id}/start`, { fillBots: false });
  expect(seatsOf(started)).toEqual(['0 ali', '2 Bot 2', '3 nour']);
  expect(started).toMatchObject({ status: 'playing', state: { mode: 'all_fives', activeSeats: [0, 2, 3] } });
});

// Each row names the game, who asks, the path, the body and the status expected. Ali hosts in seat
// 0, badr sits in seat 1 and reem is not at the table. 403 means that this person may not do it,
// 409 that the table's present state forbids it, and 400 that the body makes no sense.
test.each([
  ['a guest starts', 'ludo', 'badr', 'start', {}, 403],
  ['a guest adds a bot', 'ludo', 'badr', 'seat', { action: 'add_bot', seatIndex: 2 }, 403],
  ['a stranger takes a seat without joining', 'ludo', 'reem', 'seat', { action: 'move', seatIndex: 2 }, 403],
  ['a seat is taken', 'ludo', 'badr', 'seat', { action: 'move', seatIndex: 0 }, 409],
  [
    "somebody takes the Storyteller's seat",
    'watertower',
    'badr',
    'seat',
    { action: 'move', seatIndex: -1 },
    409,
  ],
  ['a person is removed as a bot', 'ludo', 'ali', 'seat', { action: 'remove_bot', seatIndex: 1 }, 409],
  ['a third joins a duel', 'chess', 'reem', 'join', {}, 409],
  ['two start a game of four', 'whist', 'ali', 'start', {}, 409],
  ['bots are asked into the town', 'watertower', 'ali', 'start', { fillBots: true }, 409],
  ['the rules are made up', 'dots', 'ali', 'start', { mode: '9000' }, 400],
  ['somebody moves before the deal', 'ludo', 'ali', 'action', { action: 'roll' }, 409],
  ['a stranger posts the table', 'ludo', 'reem', 'invite-post', {}, 403],
] as const)('refused: %s', async (_, game, name, path, body, status) => {
  const { id, version } = await stage({ game, players: ['ali', 'badr'], lobby: true });
  const answer = await ask(name, `POST /${id}/${path}`, body);
  // The error is shown to people, so it has to be a sentence with a full stop, not a code.
  expect([answer.status, answer.body.error]).toEqual([status, expect.stringMatching(/\.$/)]);
  // An unchanged version shows that the refused request left the table as it was.
  expect((await room('ali', `GET /${id}`)).version).toBe(version);
});

test('two who join at once do not share the last seat', async () => {
  const { id } = await room('ali', 'POST', { game: 'chess' });
  // Both requests are under way before either is answered. Either may win, so the statuses are
  // sorted before they are compared.
  const answers = await Promise.all(['badr', 'reem'].map((name) => ask(name, `POST /${id}/join`)));
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 409]);
});

test("the list holds one's own tables, friends' open lobbies, and matches that one was asked to watch", async () => {
  // The row goes from ali to reem, so it puts her in his Inner Circle and says nothing about his
  // place in hers.
  await server().app.house.store.run(
    sql`UPDATE friendship SET innerCircle = 1 WHERE userId = ${ids.ali} AND friendId = ${ids.reem}`,
  );
  // A chess match already running, closed to spectators, is what `more` starts from. Each call
  // changes just what its case is about.
  const table = async (more: object) =>
    (await stage({ game: 'chess', players: ['ali', 'badr'], ...more })).id;
  const open = await table({ lobby: true });
  await table({ lobby: true, isPrivate: true });
  await table({});
  const watched = await table({ allowSpectators: true });
  const close = await table({ allowSpectators: true, spectatorAudience: 'inner_circle' });
  // Badr sits at all five tables. The others must miss the private lobby and the match without
  // spectators, and sara, a friend outside the Inner Circle, misses `close` too. The newest table
  // comes first.
  expect(await listed('badr')).toHaveLength(5);
  expect(await listed('reem')).toEqual([close, watched, open]);
  expect(await listed('sara')).toEqual([watched, open]);
  expect(await listed('nour')).toEqual([]);
});

test('friends no longer find an open table in their list once nobody can be waiting there', async () => {
  const { id } = await room('ali', 'POST', { game: 'ludo' });
  // The limit lies between 11 and 13 hours. After it the lobby leaves the friends' list but stays
  // in the host's, and whoever has its id can still join.
  await clock.advance(11 * HOUR);
  expect(await listed('sara')).toEqual([id]);
  await clock.advance(2 * HOUR);
  expect([await listed('ali'), await listed('sara')]).toEqual([[id], []]);
  expect((await room('sara', `GET /${id}`)).canJoin).toBe(true);
});

test('a running match is shown to those at the table and to whom its host asked to watch', async () => {
  await server().app.house.store.run(
    sql`UPDATE friendship SET innerCircle = 1 WHERE userId = ${ids.ali} AND friendId = ${ids.reem}`,
  );
  // Returns the names of those who may open the table. Badr and sara ask by id, reem and nour by
  // code, so both ways in have to obey the same rule. `Promise.all` keeps the order of the names,
  // whoever is answered first.
  const seenBy = async (more: object) => {
    const { id, code } = await stage({ game: 'chess', players: ['ali', 'badr'], ...more });
    const looks = ['badr', 'reem', 'sara', 'nour'].map(async (name, index) =>
      (await ask(name, `GET /${index % 2 ? code : id}`)).status === 200 ? [name] : [],
    );
    return (await Promise.all(looks)).flat();
  };
  expect(await seenBy({})).toEqual(['badr']);
  expect(await seenBy({ allowSpectators: true, spectatorAudience: 'inner_circle' })).toEqual([
    'badr',
    'reem',
  ]);
  expect(await seenBy({ allowSpectators: true })).toEqual(['badr', 'reem', 'sara']);
  // An audience of nobody is refused when the table is opened. Badr can show this because the
  // circle filled above is ali's.
  const forNobody = { game: 'chess', allowSpectators: true, spectatorAudience: 'inner_circle' };
  expect((await ask('badr', 'POST', forNobody)).status, 'whose Inner Circle is empty').toBe(422);
  // The limits on watching hold for a running match. A lobby that is not private, and a match that
  // is over, open even for nour, who is shown none of the running ones.
  for (const more of [{ lobby: true }, { until: 'finished' }])
    expect(await seenBy(more)).toEqual(['badr', 'reem', 'sara', 'nour']);
});

test('a table is posted once: when somebody asks, or when a match with spectators starts', async () => {
  const feed = async (): Promise<string[]> =>
    (await calls.badr('GET /api/mobile/feed?tab=friends')).body.posts.map(
      ({ body }: { body: string }) => body,
    );
  const tables: string[] = [];
  // The first table is posted by hand, twice, and then started; the second is never posted by
  // hand, so its start must do it. Two tables must therefore make two posts, not four.
  for (const asks of [2, 0]) {
    const { id } = await room('ali', 'POST', { game: 'ludo', allowSpectators: true });
    for (let time = 0; time < asks; time += 1)
      await ask('ali', `POST /${id}/invite-post`, { audience: 'friends' });
    expect((await room('ali', `POST /${id}/start`, { fillBots: true })).postId).toBeDefined();
    tables.push(id);
  }
  // This table allows no spectators, so its start posts nothing, and once it runs there is neither
  // a seat nor a view to offer: asking gives 409.
  const begun = await room('ali', 'POST', { game: 'ludo' });
  await ask('ali', `POST /${begun.id}/start`, { fillBots: true });
  expect((await ask('ali', `POST /${begun.id}/invite-post`, { audience: 'friends' })).status).toBe(409);
  // Sorting makes the check independent of the feed's order: "Join" comes before "Watch", which is
  // also the order of `tables`.
  expect((await feed()).sort()).toEqual([
    `Join my Zemb Dice table\nzemb://arcade/room/${tables[0]}`,
    `Watch us play Zemb Dice\nzemb://arcade/room/${tables[1]}`,
  ]);

  const { id } = await room('ali', 'POST', { game: 'ludo' });
  // Deleting the post must clear the table's `postId`. Otherwise the second round would find the
  // table already posted and could not post it anew.
  for (const time of ['first', 'again, once that post was deleted']) {
    const { postId } = (await ask('ali', `POST /${id}/invite-post`, {})).body;
    expect((await room('ali', `GET /${id}`)).postId, time).toBe(postId);
    await calls.ali(`DELETE /api/mobile/posts/${postId}`);
    expect((await room('ali', `GET /${id}`)).postId, time).toBeUndefined();
  }
});

test('a table is posted in the language that its host has chosen since the sign-up', async () => {
  // The preference changes after the account was made, so a language remembered from the sign-up
  // would give the wrong text here.
  await calls.hana('POST /api/mobile/preferences', { settings: { locale: 'ar-SA' } });
  const { id } = await room('hana', 'POST', { game: 'ludo' });
  const { postId } = (await ask('hana', `POST /${id}/invite-post`, {})).body;
  const { post } = (await calls.hana(`GET /api/mobile/posts/${postId}`)).body;
  expect(post.body).toMatch(/^ادخل طاولتي/);
});

test('leaving frees a seat, closes a lobby, but gives up no match; in time the table is forgotten', async () => {
  const lobby = await stage({ game: 'ludo', players: ['ali', 'badr', 'reem'], lobby: true });
  // A phone that never got its answer sends the request again. Leaving a seat that is already left
  // therefore succeeds too.
  for (const time of ['once', 'again after a lost answer'])
    expect((await ask('badr', `DELETE /${lobby.id}`)).status, time).toBe(200);
  // Reem stays in seat 2 when seat 1 empties. When the host leaves, nobody inherits the table: it
  // is canceled for those who remain.
  expect(seatsOf(await room('ali', `GET /${lobby.id}`))).toEqual(['0 ali', '2 reem']);
  await ask('ali', `DELETE /${lobby.id}`);
  expect((await room('reem', `GET /${lobby.id}`)).status).toBe('canceled');

  const againstBots = await stage({ game: 'ludo', players: ['ali'], entryFee: 250 });
  const duel = await stage({ game: 'chess', players: ['ali', 'badr'], entryFee: 100 });
  const leave = async ({ id }: { id: string }) => (await ask('ali', `DELETE /${id}`)).status;
  // Against bots ali may simply go and gets the 250 back; against a person it is refused. From 500
  // coins each, only the duel's 100 is then missing, which leaves 400 and 400.
  expect([await leave(againstBots), await leave(duel)]).toEqual([200, 409]);
  expect(await balances(['ali', 'badr'])).toEqual([400, 400]);
  // Giving up ends the duel, and badr takes both fees: 400 + 200 = 600. Only now can ali leave,
  // and the table goes from his list but not from badr's.
  await ask('ali', `POST /${duel.id}/action`, { action: 'forfeit' });
  expect(await leave(duel)).toBe(200);
  expect(await balances(['ali', 'badr'])).toEqual([400, 600]);
  expect([await listed('ali'), await listed('badr')]).toEqual([[], [duel.id]]);

  await clock.advance(KEPT_FOR);
  expect((await ask('badr', `GET /${duel.id}`)).status).toBe(404);
});

test('of what is over, the list holds the two latest results, until one has seen them', async () => {
  const running = await stage({ game: 'chess', players: ['ali', 'badr'] });
  const over: string[] = [];
  for (let match = 0; match < 3; match += 1) {
    const { id } = await stage({ game: 'tictactoe', players: ['ali', 'badr'] });
    // Each match ends at a later moment than the one before, so "latest" is well defined.
    // `unshift` keeps `over` in the list's own order, newest first.
    await clock.advance(1000);
    await ask('badr', `POST /${id}/action`, { action: 'forfeit' });
    over.unshift(id);
  }
  expect(await listed('ali')).toEqual([running.id, ...over.slice(0, 2)]);
  // Opening a finished table marks it as seen for that person alone. The oldest of the three
  // results then moves up into the free place.
  await room('ali', `GET /${over[0]}`);
  await clock.advance(20 * MINUTE);
  expect(await listed('ali')).toEqual([running.id, ...over.slice(1)]);
  for (const id of over) await room('ali', `GET /${id}`);
  expect(await listed('ali')).toEqual([running.id]);
  // Badr ended these matches but has not looked at them since, so two results still stand beside
  // the running one. After a day they go unseen, while the running match stays.
  expect(await listed('badr')).toHaveLength(3);
  await clock.advance(DAY);
  expect(await listed('badr')).toEqual([running.id]);
});

test('a match against people is left by giving it up, and then the table can go', async () => {
  const { id } = await stage({ game: 'mafia', players: NAMES.slice(0, 7), entryFee: 100 });
  // While their match runs, neither the host nor a guest can remove the table.
  for (const name of ['ali', 'badr']) expect((await room(name, `GET /${id}`)).canDelete).toBe(false);
  // Badr, in seat 1, gives up, but the other six play on. From then on he may drop the table
  // although its status is still 'playing'.
  const left = await room('badr', `POST /${id}/action`, { action: 'forfeit' });
  expect(left).toMatchObject({ status: 'playing', canDelete: true, state: { forfeitedSeats: [1] } });
  await ask('badr', `DELETE /${id}`);
  expect(await listed('badr')).toEqual([]);
});

// The row carries the beginning of a statement, which is completed below with the one account's
// id. Without that condition it would strike the whole club.
test.each([
  ['deleted', sql`DELETE FROM user`],
  ['closed', sql`UPDATE user SET restricted = 1`],
])('whose account is %s gets up: no lobby waits for them, and matches go on', async (state, ending) => {
  // A new person is made for each row, so that the club's own accounts survive.
  const { app, person, befriend } = server();
  const { id: userId, call } = await person(`is_${state}`);
  await befriend(userId, ids.ali);
  const open = async (host: typeof call) =>
    (await host(`POST ${ROOMS}`, { game: 'dominoes', maxPlayers: 4, mode: 'all_fives' })).body.room.id;
  // Three ways to be at a table when the account ends: as host of a lobby, as guest in a lobby,
  // and as player in a running match.
  const [theirs, joined, played] = [await open(call), await open(calls.ali), await open(calls.ali)];
  await room('ali', `POST /${theirs}/join`);
  for (const id of [joined, played]) await call(`POST ${ROOMS}/${id}/join`, {});
  await room('badr', `POST /${played}/join`);
  await room('ali', `POST /${played}/start`, { fillBots: false });

  await app.house.store.run(sql`${ending} WHERE id = ${userId}`);
  // The account was changed behind the server's back, directly in the store, so the tables are
  // given time to notice it by themselves.
  await clock.advance(10 * SECOND);
  const tables = await Promise.all([theirs, joined, played].map((id) => room('ali', `GET /${id}`)));
  // The lobby without its host is canceled, and the seat in ali's lobby is freed. In the match the
  // seat has to stay, or the turn order would break. Where the seat remains, the name gives way to
  // its number counted from one, so seat 1 shows as '#2'.
  expect(tables.map(({ status }) => status)).toEqual(['canceled', 'lobby', 'playing']);
  expect(tables.map(seatsOf)).toEqual([['0 #1', '1 ali'], ['0 ali'], ['0 ali', '1 #2', '2 badr']]);
});

test('a block made at a table shows there, and keeps the two apart afterwards', async () => {
  const { id } = await stage({ game: 'ludo', players: ['hana', 'zaid'], lobby: true });
  await ask('zaid', `POST /${id}/messages`, { body: 'Boo' });
  // Only somebody at this table can be blocked through it; ali is not there, so the answer is the
  // same as for a person who does not exist.
  expect((await ask('hana', `POST /${id}/safety`, { action: 'block', targetUserId: ids.ali })).status).toBe(
    404,
  );
  await ask('hana', `POST /${id}/safety`, { action: 'block', targetUserId: ids.zaid });
  expect((await room('hana', `GET /${id}`)).seats.map(({ blockedByMe }) => blockedByMe)).toEqual([
    false,
    true,
  ]);
  // The block also hides what zaid wrote before it.
  expect((await ask('hana', `GET /${id}/messages`)).body.messages).toEqual([]);

  const hers = await stage({ game: 'ludo', players: ['hana'], lobby: true });
  const shared = await stage({ game: 'ludo', players: ['ali', 'hana'], lobby: true });
  // A common friend may have posted the link, and she sits there.
  for (const request of [`GET /${hers.code}`, `GET /${shared.code}`, `POST /${shared.code}/join`])
    expect([request, (await ask('zaid', request)).status]).toEqual([request, 404]);
  // Being blocked does not take away the right to report: zaid can report hana at a table that he
  // can no longer open.
  const report = { action: 'report_player', targetUserId: ids.hana, reason: 'harassment' };
  expect((await ask('zaid', `POST /${hers.id}/safety`, report)).status).toBe(200);
  // The table where both already sat stays in zaid's list. Ali's lobby is there for badr, but not
  // for zaid, because hana sits at it.
  expect([await listed('zaid'), await listed('badr')]).toEqual([[id], [shared.id]]);

  // Who has blocked somebody cannot sit down with them, but still sees how they play.
  for (const [lobby, status] of [
    [true, 404],
    [false, 200],
  ] as const) {
    const his = await stage({ game: 'ludo', players: ['ali', 'zaid'], allowSpectators: true, lobby });
    expect((await ask('hana', `GET /${his.id}`)).status).toBe(status);
  }
});

test('a host with the switch tells the story, sees every role and pays nothing', async () => {
  // The switch is turned on for ali alone, so badr, who opens the same game at the end, still gets
  // the ordinary seat 0.
  await switchFeature(server().app.house.store, STORYTELLER_SWITCH, true, ids.ali);
  const { id } = await stage({
    game: 'watertower',
    players: NAMES.slice(0, 6),
    entryFee: 100,
    until: 'night_review',
  });
  const told = await room<WaterTowerView>('ali', `GET /${id}`);
  expect(told).toMatchObject({ mySeat: -1, isMyTurn: true, state: { storytellerMode: 'human' } });
  // Six people were staged, but the Storyteller at -1 is not among the seats. Five players remain,
  // and the grimoire has an entry for each of them.
  expect([told.seats.length, told.state.grimoire?.length]).toEqual([5, 5]);
  expect(await balances(['ali', 'badr'])).toEqual([500, 400]);
  expect((await ask('badr', `POST /${id}/action`, { action: 'break_dawn' })).status).toBe(422);
  expect((await room('ali', `POST /${id}/action`, { action: 'break_dawn' })).state.phase).toBe('dawn');
  expect((await room('badr', 'POST', { game: 'watertower' })).mySeat).toBe(0);
});

test("the demo's matches wait for their first viewer, and its Storyteller can begin", async () => {
  const demo = await startServer();
  await seedDemo(demo.app.house);
  const call = demo.client();
  await call('POST /api/auth/sign-in/username', { username: DEMO_STORYTELLER, password: DEMO_PASSWORD });
  // Half of the time for which a table is kept goes by without a visitor. The demo's tables must
  // still be there, and their matches must not have been played out meanwhile.
  await clock.advance(KEPT_FOR / 2);
  const rooms: ArcadeRoom[] = (await call(`GET ${ROOMS}`)).body.rooms;
  const path = (game: string) => `${ROOMS}/${rooms.find((each) => each.game === game)?.id}`;

  const watched = (await call(`GET ${path('baloot')}`)).body.room;
  expect(watched).toMatchObject({ status: 'playing', allowSpectators: true });
  // The first look sets the match going: three seconds later more turns have been played than in
  // the room seen first.
  await clock.advance(3000);
  expect((await call(`GET ${path('baloot')}`)).body.room.state.turnCount).toBeGreaterThan(
    watched.state.turnCount,
  );
  expect((await call(`POST ${path('watertower')}/start`)).body.room).toMatchObject({
    status: 'playing',
    mySeat: -1,
  });
  await demo.stop();
});
