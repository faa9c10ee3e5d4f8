/*
 * Plays the arcade's games through the endpoints and compares what players are shown with the
 * table that the server has stored. Two tests run for each game in the catalogue: one plays it to
 * the end with random but repeatable moves, the other lets it run out after a player has left. The
 * remaining ones stage a single situation: repeated or simultaneous moves, missed turns, bots, or
 * a server that was away. `record` reads the stored table with its secrets, `room` what one person
 * gets to see, and `waitAt` lets a table's time run until it acts by itself.
 */
import { describe, expect, test, vi } from 'vitest';
import { ARCADE_GAMES, type ArcadeGame, isDuel, isOnlineOnly, takesBots } from '@/android/arcade/catalogue';
import type { Told } from '@/android/arcade/seats';
import type { MafiaView } from '@/android/arcade/social/mafiaView';
import type { WaterTowerView } from '@/android/arcade/social/waterTowerView';
import type { TurnState } from '@/android/arcade/table/game';
import { type ArcadeRoom, eventLine, ROOMS } from '@/android/arcade/table/room';
import { textsIn } from '@/android/arcade/testing/matches';
import { KEY_HEADER } from '@/core/outgoing/key';
import { seeded } from '@/core/random';
import { sentence } from '@/design/sentence';
import { clock, HOUR, SECOND } from '../../base/clock';
import { sql } from '../../base/sql';
import { startServer } from '../../testing';
import { changeTable } from '../keeper';
import { stageTable } from '../staging';
import { findTable, type Table } from '../table';
import { WELCOME_COINS } from '../wallet';
import { NAMES, openClub } from './club';
import { anyMove } from './players';

const { ask, calls, room, stage, record, waitAt, balances, wallet, server } = openClub();

/**
 * Two people fill a duel. Games that are played only online get five people, and the rest get
 * three, whose table is filled up with bots where the game takes them.
 */
const playersFor = (game: ArcadeGame) => NAMES.slice(0, isDuel(game) ? 2 : isOnlineOnly(game) ? 5 : 3);

type Pieces = { id: string }[];
/**
 * The parts of a stored match that nobody, or only the owner of the hand, may know. All are
 * optional, since a game has only some of them.
 */
interface Hidden {
  hands?: Record<number, Pieces>;
  pool?: Pieces;
  kitty?: Pieces;
  drawPile?: Pieces;
}

/** The cards and tiles that this viewer must not know, while the room names them. */
function leaked({ match }: Table, { mySeat, state, game }: ArcadeRoom): string[] {
  const { hands = {}, pool = [], kitty = [], drawPile = [] } = match as Hidden;
  // Dominoes are turned over when a round ends.
  if (game === 'dominoes' && state.phase !== 'play') return [];
  // Keys of an object are strings, so the seat is turned into a number before comparing. An
  // onlooker's `mySeat` is null and matches none, so for them all hands count as secret.
  const others = Object.entries(hands).flatMap(([seat, hand]) => (Number(seat) === mySeat ? [] : hand));
  // What the rules show on purpose, and what is left over from the deal before.
  const shown = ['floorCard', 'turnedTrumpCard', 'revealedProjects', 'lastHandResult', 'openingTileId'];
  // Only whole top-level fields are excepted. An id in any other field, however deep, counts as
  // leaked.
  const sent = textsIn(Object.entries(state).filter(([field]) => !shown.includes(field)));
  return [...others, ...pool, ...kitty, ...drawPile].map(({ id }) => id).filter((id) => sent.has(id));
}

function expectSecretsKept(table: Table, seen: ArcadeRoom) {
  // Once the match is over, its secrets may be told.
  if (seen.status !== 'playing') return;
  expect(leaked(table, seen)).toEqual([]);
  const { players = [] } = seen.state as { players?: { alive: boolean }[] };
  // Not even the viewer's own role may stand in the list of the living; the dead may have theirs
  // shown.
  expect(JSON.stringify(players.filter(({ alive }) => alive))).not.toMatch(/role/i);
  // The quotes make this look for whole field names at any depth, so that a word such as "seed"
  // inside a longer text does no harm.
  expect(JSON.stringify(seen)).not.toMatch(/"(secret|seed|grimoire|nightActions|choices)"/);
}

/** Without an execution a town would talk for ever. */
async function accuseSomebody(name: string, { id, state, mySeat }: ArcadeRoom) {
  const { phase, players, nomination } = state as WaterTowerView;
  const living = players.filter(({ alive }) => alive).map(({ seatIndex }) => seatIndex);
  // Only the living player with the lowest seat accuses, and only the next one alive, so that one
  // nomination is made at a time. The result tells the caller whether a move was made.
  if (phase !== 'day' || nomination || living[0] !== mySeat) return false;
  await room(name, `POST /${id}/action`, { action: 'nominate', targetSeat: living[1] });
  return true;
}

describe.each(ARCADE_GAMES)('%s', (game) => {
  const players = playersFor(game);

  test('is played to its end through the endpoints, with its secrets kept and its fees paid out', async () => {
    const asked = { game, entryFee: 100, turnTimeSec: 15, allowSpectators: true };
    const { id, code } = await room('ali', 'POST', asked);
    // Lina never joins and only watches, so the secrets are checked for an onlooker too.
    const onlookers = isOnlineOnly(game) ? [] : ['lina'];
    for (const name of players.slice(1)) await room(name, `POST /${code}/join`);
    // The seed is set while the table is still a lobby, before anything is dealt. Together with
    // the seeded choice of moves below, it lets a failure be repeated.
    await changeTable(server().app.house, id, (table) => Object.assign(table, { seed: 7 }));
    await room('ali', `POST /${id}/start`, {
      fillBots: takesBots(game),
      mode: game === 'whist' ? 'bid' : undefined,
    });
    expect(await balances(players)).toEqual(players.map(() => WELCOME_COINS - 100));

    const random = seeded(7);
    let table = await record(id);
    // Each round makes at most one move. People look in turn until one of them can act, and then
    // the loop starts over with a fresh record, since the old one no longer fits what they would
    // see. On turns 10, 21, 32 and so on nobody looks, and the table has to go on alone.
    for (let turn = 0; table.status === 'playing'; turn += 1) {
      let moved = false;
      // Now and then everybody lets the time run out.
      for (const name of turn % 11 === 10 ? [] : [...onlookers, ...players]) {
        const seen = await room(name, `GET /${id}`);
        expectSecretsKept(table, seen);
        // Onlookers are done once their view has been checked.
        if (seen.mySeat === null) continue;
        const move = anyMove(seen, random);
        if (move) await room(name, `POST /${id}/action`, { ...move, version: seen.version });
        moved = move !== null || (game === 'watertower' && (await accuseSomebody(name, seen)));
        if (moved) break;
      }
      if (!moved) await waitAt(id);
      table = await record(id);
    }

    const end = await room('ali', `GET /${id}`);
    expect(end).toMatchObject({ status: 'finished', isMyTurn: false, state: { phase: 'finished' } });
    expect(end.matchTiming?.finishedAtMs).toBe(clock.now());
    // Bots have no `userId` and are left out, because only people pay in and are paid.
    const winners = table.seats.filter(
      (seat) => seat.userId && table.outcome?.winners.includes(seat.seatIndex),
    );
    for (const name of players) {
      const { balance, challengeProgress } = await wallet(name);
      const won = winners.some((seat) => seat.name === name);
      // The people's fees are shared among the people who won: with three players, one winner gets
      // 300 and two get 150 each. If only bots won, everybody gets the 100 back. Five fees among
      // three winners do not divide evenly, hence the tolerance of less than one coin.
      const share = winners.length === 0 ? 100 : won ? (100 * players.length) / winners.length : 0;
      expect(Math.abs(balance - (WELCOME_COINS - 100 + share))).toBeLessThan(1);
      expect(challengeProgress).toEqual({ played: 1, won: Number(won) });
    }
  }, 120_000);

  test('comes to an end after one player has left and the others have fallen silent', async () => {
    const { id } = await stage({ game, players, entryFee: 250, turnTimeSec: 15 });
    await room('badr', `POST /${id}/action`, { action: 'forfeit', version: 0 });
    // Giving up is final; `resume` brings back those who were merely absent.
    expect((await ask('badr', `POST /${id}/action`, { action: 'resume' })).status).toBe(409);
    while ((await record(id)).status === 'playing') await waitAt(id);

    const coins = await balances(players);
    // However the match ends, no coin may appear or vanish.
    expect(coins.reduce((sum, each) => sum + each)).toBe(WELCOME_COINS * players.length);
    const isCalledOff = (await record(id)).status === 'canceled';
    // Badr is second in `players`. Whoever leaves loses the fee even if their side wins, unless
    // the whole match is called off, which may happen only in games that are played just online.
    expect(coins[1]).toBe(WELCOME_COINS - (isCalledOff ? 0 : 250));
    expect(isCalledOff && !isOnlineOnly(game)).toBe(false);
  }, 120_000);
});

test('a move that a phone sends again by itself counts once, and is not refused', async () => {
  const { id } = await stage({ game: 'tictactoe', players: ['ali', 'badr'] });
  const seen = await room('ali', `GET /${id}`);
  const move = { ...anyMove(seen, seeded(1)), version: seen.version };
  // The same key marks both requests as one. The second carries a version that is stale by then,
  // so without the key it would be refused.
  const send = () => calls.ali(`POST ${ROOMS}/${id}/action`, move, { [KEY_HEADER]: 'a-move' });
  const first = await send();
  expect(first.body.room.isMyTurn).toBe(false);
  // The same version as in the first answer shows that nothing was played a second time.
  expect(await send()).toMatchObject({ status: 200, body: { room: { version: first.body.room.version } } });
});

test('two moves at once make one', async () => {
  const { id, version } = await stage({ game: 'dots', players: ['ali', 'badr'], maxPlayers: 2 });
  // The first would complete nothing, so only the version keeps the second player's move out.
  const answers = await Promise.all(
    ['ali', 'ali', 'badr'].map((name, index) =>
      ask(name, `POST /${id}/action`, { action: 'claim_edge', kind: 'h', index, version }),
    ),
  );
  expect(answers.map(({ status }) => status)).toEqual([200, 409, 409]);
  expect(await record(id)).toMatchObject({ match: { turnCount: 1 } });
});

test('a project is hidden while others play, and hiding it holds up nobody’s card', async () => {
  // The first letter of an id is the rank and the second the suit: 'AS' becomes rank 'A' and suit
  // 'S'.
  const card = (id: string) => ({ id, rank: id[0], suit: id[1] });
  const hands = Object.fromEntries(['AS', 'KS', 'QS', 'JS'].map((id, seat) => [seat, [card(id)]]));
  const state = { phase: 'play', turnSeat: 0, mode: 'sun', hands, currentTrick: [], tricks: [] };
  const players = NAMES.slice(0, 4);
  const { id, version } = await stage({ game: 'baloot', players, state });
  // Everybody sends the version from before the first move. Hiding a project must therefore not
  // make ali's card stale, nor ali's card sara's hiding.
  const act = (name: string, move: object) => room(name, `POST /${id}/action`, { ...move, version });
  const hide = { action: 'declare_projects', declare: false };
  await act('badr', hide);
  await act('ali', { action: 'play_card', cardId: 'AS' });
  await act('sara', hide);
  // Badr is seat 1 and sara seat 3. The turn has moved once, from 0 to 1, for the one card played.
  expect(await record(id)).toMatchObject({
    match: { turnSeat: 1, projectDeclarations: { 1: false, 3: false } },
  });
});

test('neither a call out of turn nor a leaver holds up the card of whoever is on turn', async () => {
  const { id, version } = await stage({ game: 'zemb_one', players: NAMES.slice(0, 3), maxPlayers: 3 });
  const act = (name: string, action: string) => room(name, `POST /${id}/action`, { action, version });
  await act('badr', 'call_one');
  await act('reem', 'forfeit');
  // The call and the leaving have both changed the match, yet ali's draw with the old version
  // still counts. His own draw does use the version up, so passing with it gives 409.
  await act('ali', 'draw_card');
  expect((await ask('ali', `POST /${id}/action`, { action: 'pass_turn', version })).status).toBe(409);
});

test('all may ask for the next deal, and it is dealt once', async () => {
  const { id, version } = await stage({ game: 'dominoes', players: ['ali', 'badr'], until: 'round_end' });
  // Both send the same version. The later one finds the deal already made and is given it instead
  // of an error; round 2, not 3, shows that it was dealt once.
  const next = (name: string) => ask(name, `POST /${id}/action`, { action: 'next_round', version });
  const answers = await Promise.all(['ali', 'badr'].map(next));
  expect(answers.map(({ status, body }) => [status, body.room?.state.phase])).toEqual([
    [200, 'play'],
    [200, 'play'],
  ]);
  expect(await record(id)).toMatchObject({ match: { round: 2 } });
});

test('where everybody acts at once, only the end of the phase makes a move stale', async () => {
  const { id, version } = await stage({ game: 'mafia', players: NAMES.slice(0, 7), until: 'vote' });
  // A vote for nobody is a vote too. All voters use the version from the beginning, so one vote
  // must not shut out the next while the phase lasts.
  const skip = (name: string) =>
    ask(name, `POST /${id}/action`, { action: 'cast_vote', targetSeat: null, version });
  expect((await Promise.all(['ali', 'badr', 'reem'].map(skip))).map(({ status }) => status)).toEqual([
    200, 200, 200,
  ]);
  await waitAt(id);
  expect((await skip('sara')).status).toBe(409);
});

test('the seat comes from the sign-in, and the die from the server', async () => {
  const { id } = await stage({ game: 'ludo', players: ['ali', 'badr'], maxPlayers: 2 });
  // Both tables are staged alike, so their first roll is the same, and the second can show whether
  // a wish in the body changes it.
  const twin = await stage({ game: 'ludo', players: ['ali', 'badr'], maxPlayers: 2 });
  const roll = { action: 'roll', seat: 0, seatIndex: 0 };
  // Badr claims seat 0 in the body but is judged by his own seat, 1.
  expect((await ask('badr', `POST /${id}/action`, roll)).body.error).toBe('Not your turn.');
  expect((await ask('reem', `POST /${id}/action`, roll)).status).toBe(403);
  const { dice } = (await room<{ dice: number }>('ali', `POST /${id}/action`, roll)).state;
  const wished = await room<{ dice: number }>('ali', `POST /${twin.id}/action`, {
    ...roll,
    dice: (dice % 6) + 1,
  });
  expect(wished.state.dice).toBe(dice);
});

/**
 * Measured against the server's time in the same answer, not against the time of whoever reads it.
 */
const secondsLeft = ({ state, serverNowMs }: ArcadeRoom<TurnState>) =>
  (state.turnDeadlineAt! - serverNowMs!) / SECOND;

test('whom a person of the Mafia has only picked is out, whoever the bots beside them would choose', async () => {
  const roles = ['citizen', 'mafia', 'mafia', 'detective', 'citizen', 'citizen', 'citizen'];
  const players = roles.map((role, seatIndex) => ({ seatIndex, role, alive: true }));
  // With three different victims, a bot that happens to prefer one of them cannot make the test
  // pass by chance.
  for (const targetSeat of [4, 5, 6]) {
    const { id } = await stage({
      game: 'mafia',
      players: ['ali', 'badr'],
      botsPause: true,
      state: { players },
    });
    // The bot in seat 2 is Mafia as well and gets time to choose before badr does. His pick must
    // still decide.
    for (const _ of [1, 2, 3]) await clock.advance(SECOND);
    await room('badr', `POST /${id}/action`, { action: 'night_kill', targetSeat, yields: true });
    await waitAt(id);
    const { state } = await room<MafiaView>('ali', `GET /${id}`);
    expect(state.players.find(({ alive }) => !alive)?.seatIndex).toBe(targetSeat);
  }
});

test("the host's turn time holds; who misses it is played for until they are back", async () => {
  const { id } = await stage({ game: 'zemb_one', players: ['ali', 'badr'], maxPlayers: 2, turnTimeSec: 60 });
  const act = (name: string, action: string) =>
    room<TurnState>(name, `POST /${id}/action`, { action, version: 0 });
  expect(secondsLeft(await room('ali', `GET /${id}`))).toBe(60);
  // Ali lets the minute pass, and the table plays for seat 0 until he resumes.
  await waitAt(id);
  expect((await room('badr', `GET /${id}`)).state.autoPlaySeats).toEqual([0]);
  expect((await act('ali', 'resume')).state.autoPlaySeats).toEqual([]);

  const onTurn = (await room('ali', `GET /${id}`)).isMyTurn ? 'ali' : 'badr';
  // After 50 of 60 seconds, handing over to the table cuts the remaining 10 to 3. Resuming gives
  // the whole minute again, while any other action brings the player back with 20. The order of
  // the rows matters: the second needs the full minute from the first, as 20 seconds would not
  // last the next 50.
  for (const [back, left] of [
    ['resume', 60],
    ['call_one', 20],
  ] as const) {
    await clock.advance(50 * SECOND);
    expect(secondsLeft(await act(onTurn, 'toggle_auto'))).toBe(3);
    expect(secondsLeft(await room(onTurn, `POST /${id}/action`, { action: back }))).toBe(left);
  }
});

test('bots take one step at a time, and a hand that nobody asks for is dealt', async () => {
  const { id } = await stage({ game: 'whist', players: ['ali'], botsPause: true, until: 'hand_over' });
  await waitAt(id);
  let table = await record(id);
  // The next hand came without ali asking for it, and his silence between two hands does not count
  // as a missed turn.
  expect(table.match).toMatchObject({ handNumber: 2, autoPlaySeats: [] });
  for (let step = 0; step < 6; step += 1) {
    const before = table;
    await waitAt(id);
    table = await record(id);
    // Each wait must add exactly one turn. If bots played several at once, people could not follow
    // them.
    expect((table.match as TurnState).turnCount).toBe((before.match as TurnState).turnCount + 1);
    // Seat 0 is ali's and has his longer time; a bot's next step must be due within 1300
    // milliseconds.
    if ((table.match as TurnState).turnSeat !== 0)
      expect(table.dueAt! - clock.now()).toBeLessThanOrEqual(1300);
  }
});

test('what the table does by itself has its Arabic too', async () => {
  const { id } = await stage({ game: 'baloot', players: ['ali'], botsPause: true, until: 'hand_end' });
  await waitAt(id);
  const { events } = (await record(id)).match as TurnState & { events: Told[] };
  // The latest event is the new deal, told in Arabic as "The table: dealing round 2".
  expect(sentence(eventLine(events.at(-1)!), true)).toBe('الطاولة: توزيع الجولة 2');
});

test('a town that everybody has walked away from is closed, and the fees go back', async () => {
  const players = NAMES.slice(0, 5);
  const { id } = await stage({ game: 'watertower', players, entryFee: 500 });
  // Nobody acts for an hour, so the town is given up without a winner, and the fee of 500 returns
  // in full.
  await clock.advance(HOUR);
  expect((await room('ali', `GET /${id}`)).status).toBe('canceled');
  expect(await balances(players)).toEqual(players.map(() => WELCOME_COINS));
});

test.each(['a server', 'disk space'])('after a time without %s all have their whole turn', async (lack) => {
  const first = await startServer();
  await first.person('ali');
  const staged = { players: ['ali'], botsPause: true };
  const dots = await stageTable(first.app.house, { game: 'dots', ...staged });
  const mafia = await stageTable(first.app.house, { game: 'mafia', ...staged });
  // Imitates a full disk: any update of a table fails. The trigger is kept in the database itself,
  // so it is still there for the second server.
  const full = sql`CREATE TRIGGER full BEFORE UPDATE ON arcadeTable BEGIN SELECT RAISE(ABORT, 'Full'); END`;
  if (lack !== 'a server') await first.app.house.store.run(full);
  await first.app.close();
  await clock.advance(2 * HOUR);

  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  // Opens the same data as the first server, which is why `first.stop()` has to wait until the
  // end.
  const second = await startServer({ dataDir: first.dataDir });
  await second.app.ready();
  // Logged errors tell that the tables could not be saved at the start. The obstacle is then
  // removed, and ten seconds give the server time to try again.
  if (log.mock.calls.length > 0) {
    await second.app.house.store.run(sql`DROP TRIGGER full`);
    await clock.advance(10 * SECOND);
  }
  log.mockRestore();
  const found = async ({ id }: Table) => (await findTable(second.app.house.store, id)).match;
  // Two hours have passed, far more than a turn. After 19 seconds the night still lasts and after
  // 29 ali's turn is still open, so the time is counted from the recovery and not from before the
  // gap.
  await clock.advance(19 * SECOND);
  expect(await found(mafia)).toMatchObject({ phase: 'night' });
  await clock.advance(10 * SECOND);
  expect(await found(dots)).toMatchObject({ turnCount: 0, autoPlaySeats: [] });
  for (const _ of [1, 2]) await clock.advance(SECOND);
  // By 31 seconds ali's turn has been played for him and the bot has answered, which makes two
  // turns and marks seat 0 as absent.
  expect(await found(dots)).toMatchObject({ turnCount: 2, autoPlaySeats: [0] });
  expect(await found(mafia)).toMatchObject({ phase: 'day' });
  await second.stop();
  await first.stop();
});
