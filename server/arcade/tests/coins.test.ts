/*
 * Follows coins, daily challenges and wins through check-ins, entry fees and the ends of matches.
 * Matches are staged, brought to an end by a forfeit or by letting the clock run, and then wallets
 * and rankings are compared with what the fees and shares must give. Wallets and scores are
 * emptied before each test, so everybody starts from `WELCOME_COINS`, which are 500 in the sums
 * below. Tests that look at a day's counts first move on to the next morning, and one long test
 * does things at random to show that no coin appears or vanishes.
 */
import { expect, test } from 'vitest';
import type { MafiaState } from '@/android/arcade/social/mafia';
import { randomInt, seeded } from '@/core/random';
import { clock, DAY } from '../../base/clock';
import { sql } from '../../base/sql';
import { changeTable } from '../keeper';
import { peopleOf } from '../table';
import { WELCOME_COINS, walletOf } from '../wallet';
import { NAMES, openClub } from './club';
import { anyMove } from './players';

const { ask, room, stage, record, calls, ids, wallet, balances, server, waitAt } = openClub();

/**
 * Without a challenge it is the daily check-in. The whole answer comes back, so that refusals can
 * be tested.
 */
const claim = (name: string, challengeId?: string) =>
  calls[name]('POST /api/mobile/arcade/coins/claim', {
    kind: challengeId ? 'challenge' : 'checkin',
    challengeId,
  });

const ranking = async (name: string, query: string) =>
  (await calls[name](`GET /api/mobile/arcade/leaderboard?${query}`)).body;

/** No test of a day's counts may run into midnight. */
const nextMorning = () => clock.advance(DAY - (clock.now() % DAY) + 1000);

/**
 * The loser forfeits in the end, whatever was played before. `movers` make one move each, in the
 * order given, so the winner, who has the first seat, comes first. By default both move, because a
 * win over somebody who gave up without a move does not count.
 */
async function win(winner: string, loser: string, movers = [winner, loser]) {
  const { id } = await stage({ game: 'chess', players: [winner, loser] });
  for (const name of movers)
    await room(name, `POST /${id}/action`, anyMove(await room(name, `GET /${id}`), seeded(1))!);
  await room(loser, `POST /${id}/action`, { action: 'forfeit' });
}

test('one check-in a day, worth more each time, and after the seventh the run begins again', async () => {
  const gains: number[] = [];
  for (let day = 0; day < 8; day += 1) {
    await nextMorning();
    const before = await wallet('ali');
    // The days run from 0 to 6 and then start again: before the eighth check-in the count is back
    // at 0.
    expect(before.checkInDays).toBe(day % 7);
    // Both requests are under way together, and yet only one may be granted. The gain below would
    // show a second payment.
    const answers = await Promise.all([claim('ali'), claim('ali')]);
    expect(answers.map(({ status }) => status)).toEqual([200, 409]);
    gains.push((await wallet('ali')).balance - before.balance);
  }
  expect(gains).toEqual([50, 75, 100, 125, 150, 200, 500, 50]);
});

test("challenges are earned by today's online matches, once, and not by leaving one", async () => {
  await nextMorning();
  await win('ali', 'badr');
  // One win pays `win_1` once. One match is too few for `play_3`, and Badr, who gave up, has not
  // even earned `play_1`.
  const tries = [
    ['ali', 'win_1'],
    ['ali', 'win_1'],
    ['ali', 'play_3'],
    ['badr', 'play_1'],
  ];
  const statuses: number[] = [];
  for (const [name, id] of tries) statuses.push((await claim(name, id)).status);
  expect(statuses).toEqual([200, 409, 409, 409]);
  // The 500 coins of the start and 150 for the challenge. The match itself had no fee.
  expect(await wallet('ali')).toMatchObject({ balance: 650, claimedChallengesToday: ['win_1'] });
  await nextMorning();
  // No match and no claim has touched the wallet since; the new day alone clears both.
  expect(await wallet('ali')).toMatchObject({ claimedChallengesToday: [], challengeProgress: { played: 0 } });
});

test('whoever gives up before their first move loses the fee, and gives nobody a match or a win', async () => {
  await nextMorning();
  // First nobody moves, then only the winner does. Neither match may count, since the loser left
  // without having played.
  for (const movers of [[], ['ali']]) await win('ali', 'badr', movers);
  const { id } = await stage({ game: 'chess', players: ['ali', 'badr'], entryFee: 100 });
  await ask('badr', `POST /${id}/action`, { action: 'forfeit' });
  // Nobody has moved, so there are no winners in `payOut`, and those who stayed share the pot.
  // That is Ali alone: he paid 100 and gets all 200.
  expect(await balances(['ali', 'badr'])).toEqual([WELCOME_COINS + 100, WELCOME_COINS - 100]);
  expect((await wallet('ali')).challengeProgress).toEqual({ played: 0, won: 0 });
  expect((await ranking('ali', 'game=chess')).myBest).toBe(0);
});

// The columns are who moved, their names, what Ali and Badr gain, and how many matches and wins
// are counted for Ali.
test.each([
  ['nobody', [], [0, 0], 0],
  ['only the loser', ['badr'], [100, -100], 1],
  ['only the winner', ['ali'], [100, -100], 0],
])('of a match in which %s made a move', async (_, movers, gains, counted) => {
  await nextMorning();
  const names = ['ali', 'badr'];
  // Ali's marks are the ones and Badr's the two. Ali lacks only the third cell of the top row.
  const board = [1, 1, 0, 2, 0, 0, 0, 0, 0];
  const { id } = await stage({ game: 'tictactoe', players: names, entryFee: 100 });
  // Writes straight into the match, so neither player is taken to have made a move by it.
  const turn = (turnSeat: number, cells: number[]) =>
    changeTable(server().app.house, id, (table) => {
      Object.assign(table.match!, { board: cells, turnSeat });
    });
  for (const name of movers) {
    // Each has a single mark here, so no move that `anyMove` may pick can complete a row and end
    // the match too early.
    await turn(names.indexOf(name), [0, 1, 0, 2, 0, 0, 0, 0, 0]);
    await room(name, `POST /${id}/action`, anyMove(await room(name, `GET /${id}`), seeded(1))!);
  }
  await turn(0, board);
  // Ali lets his time run out, and the server plays for him. That wins the match without being a
  // move of his own.
  await waitAt(id);

  const end = await room('ali', `GET /${id}`);
  // If nobody moved, the match is canceled and the fees go back. If only Ali did, he still wins
  // the 200 coins, but the match does not count, because Badr had his turn and did nothing with
  // it.
  expect(end).toMatchObject(
    movers.length ? { status: 'finished', counts: counted > 0 } : { status: 'canceled' },
  );
  expect(await balances(names)).toEqual(gains.map((gain) => WELCOME_COINS + gain));
  expect((await wallet('ali')).challengeProgress).toEqual({ played: counted, won: counted });
  expect((await ranking('ali', 'game=tictactoe')).myBest).toBe(counted);
});

test('a win counts over somebody whom the first night took before they could do anything', async () => {
  await nextMorning();
  // Ali is of the Mafia, and Badr a citizen.
  const { id } = await stage({ game: 'mafia', players: ['ali', 'badr'], botsPause: true, seed: 27 });
  // Changes the match behind the back of the rules, so what is laid here counts as nobody's move.
  const lay = (fields: (match: MafiaState) => Partial<MafiaState>) =>
    changeTable(server().app.house, id, ({ match }) => Object.assign(match!, fields(match as MafiaState)));
  await room('ali', `POST /${id}/action`, { action: 'night_kill', targetSeat: 1 });
  // Ali's pick of seat 1 stays as it was. The choices of seats 5 and 6 are set by hand, so that
  // the night does not depend on what the bots would do.
  await lay(() => ({ choices: { 0: 1, 5: 0, 6: 1 } }));
  // Each wait lets the server do one thing, and a night may take several.
  while ((await record(id)).match!.phase === 'night') await waitAt(id);
  // The last of the town go at a stroke.
  await lay(({ players }) => ({
    players: players.map((player) => ({ ...player, alive: player.role === 'mafia' })),
  }));
  await waitAt(id);
  // Badr is the only person who lost. He never could move and has not given up, so
  // `isWorthCounting` accepts the win, though no loser has played.
  expect(await room('badr', `GET /${id}`)).toMatchObject({ winnerSeat: 0, counts: true });
  expect((await wallet('ali')).challengeProgress).toEqual({ played: 1, won: 1 });
});

test('whoever is out of a Mafia match may leave the table, and has their share of the win', async () => {
  const names = NAMES.slice(0, 7);
  const players = names.map((_, seatIndex) => ({
    seatIndex,
    role: seatIndex === 0 ? 'mafia' : 'citizen',
    alive: seatIndex !== 1,
  }));
  // Playing on to the day also marks everybody as having moved; without that there would be no
  // winners to pay.
  const { id } = await stage({
    game: 'mafia',
    players: names,
    entryFee: 100,
    until: 'day',
    state: { players },
  });
  // Sara is still alive in the match and is held to it, while Badr, who is dead, may go.
  expect((await ask('sara', `DELETE /${id}`)).status).toBe(409);
  expect((await ask('badr', `DELETE /${id}`)).status).toBe(200);
  await room('ali', `POST /${id}/action`, { action: 'forfeit' });
  // Ali was the only Mafia, so his forfeit gives the town the pot of 700. Six share it, and Badr,
  // as the first of them, gets 700 / 6 rounded up, which is 117, less his fee of 100. His leaving
  // the table must not count as giving up.
  expect(await balances(['ali', 'badr'])).toEqual([WELCOME_COINS - 100, WELCOME_COINS + 17]);
});

test('who cannot pay neither sits down nor is dealt in, and nobody else is charged', async () => {
  // Sitting in a lobby costs nothing yet, so Badr can wait at two tables of 500 coins with 500 in
  // his wallet.
  const waiting = await stage({ game: 'chess', players: ['badr', 'ali'], entryFee: 500, lobby: true });
  const another = await stage({ game: 'chess', players: ['badr'], entryFee: 500, lobby: true });
  // This match does start, and takes 100 of Ali's 500 coins. He can no longer pay at the table
  // where he already sits.
  await stage({ game: 'chess', players: ['ali', 'reem'], entryFee: 100 });
  expect((await ask('ali', `POST /${another.id}/join`)).body.error).toBe(
    'This table costs 500 coins, and you have 400.',
  );
  expect((await ask('ali', 'POST', { game: 'chess', entryFee: 500 })).status).toBe(409);
  // A negative fee would hand out coins at the start, so it is refused as a malformed request.
  expect((await ask('ali', 'POST', { game: 'chess', entryFee: -100 })).status).toBe(400);
  expect((await ask('badr', `POST /${waiting.id}/start`)).body.error).toBe('ali does not have enough coins.');
  // Badr sits before Ali and is charged first. That he still has 500 shows that the refused start
  // took back his payment.
  expect(await balances(['ali', 'badr'])).toEqual([400, 500]);
  // Nor do they hold up the table.
  await room('sara', `POST /${waiting.id}/join`);
  // Ali's seat must have been freed for Sara to take it, as chess has only two. This start takes
  // Badr's last 500 coins.
  expect((await room('badr', `POST /${waiting.id}/start`)).seats).toMatchObject([
    { name: 'badr' },
    { name: 'sara' },
  ]);
  expect((await ask('badr', `POST /${another.id}/start`)).body.error).toBe(
    'This table costs 500 coins, and you have 0.',
  );
});

test('whatever people do, and however much of it at once, the coins add up', async () => {
  const random = seeded(11);
  // Gives undefined for an empty list, which the first draw of a table has to reckon with.
  const any = <Item>(items: readonly Item[]) => items[randomInt(items.length, random)];
  const tables: { id: string; host: string }[] = [];
  let claimed = 0;

  async function somethingHappens() {
    const name = any(NAMES);
    // Only the latest five tables are drawn from, so that people meet at them often enough for
    // matches to start.
    const { id, host } = any(tables.slice(-5)) ?? {};
    // Repeated deeds are drawn more often: of twelve entries three are joins, two are starts and
    // two are moves. Before there is a table, opening one is all that can be done.
    const deed = id
      ? any([
          'open',
          'join',
          'join',
          'join',
          'start',
          'start',
          'leave',
          'close',
          'forfeit',
          'claim',
          'move',
          'move',
        ])
      : 'open';
    const answer = await {
      open: () =>
        ask(name, 'POST', { game: any(['tictactoe', 'dots', 'mafia', 'whist']), entryFee: any([100, 250]) }),
      join: () => ask(name, `POST /${id}/join`),
      start: () => ask(host, `POST /${id}/start`, { fillBots: random() < 0.5 }),
      leave: () => ask(name, `DELETE /${id}`),
      close: () => ask(host, `DELETE /${id}`),
      move: async () => {
        // A move has to fit what this person sees now. Without a view of the table or a possible
        // move, the answer to the look stands in for the deed.
        const seen = await ask(name, `GET /${id}`);
        const move = seen.status === 200 && anyMove(seen.body.room, random);
        return move ? ask(name, `POST /${id}/action`, move) : seen;
      },
      forfeit: () => ask(name, `POST /${id}/action`, { action: 'forfeit' }),
      claim: () => claim(name, 'play_1'),
    }[deed]!();
    // Refusals are expected all the time, such as joining a full table. Only an error of the
    // server itself fails the test.
    expect(answer.status).toBeLessThan(500);
    if (answer.status === 200 && deed === 'open') tables.push({ id: answer.body.room.id, host: name });
    if (answer.status === 200 && deed === 'claim') claimed += 100;
  }

  // Which of the deeds of one moment comes first is chance, and so is when somebody has earned a reward.
  for (let round = 0; round < 200 || claimed === 0; round += 1) {
    // The four deeds overlap on purpose, so that they compete for the same tables and wallets.
    await Promise.all(Array.from({ length: 4 }, somethingHappens));
    // Lets turns run out, so that matches also end which nobody plays on.
    await clock.advance(30_000);
  }

  // Counted in one transaction, so that no match ends between two of the figures.
  const { store } = server().app.house;
  await store.transaction(async () => {
    const records = await Promise.all(tables.map(({ id }) => record(id)));
    const running = records.filter(({ status }) => status === 'playing');
    // The fees of a running match are in no wallet. They are counted for people only, as bots pay
    // nothing.
    const staked = running.reduce((sum, table) => sum + table.entryFee * peopleOf(table).length, 0);
    const wallets = await Promise.all(NAMES.map((name) => walletOf(store, ids[name])));
    // Without any claim the eight people must hold 8 × 500 = 4000 coins, stakes included. Each
    // `play_1` that was granted adds 100.
    expect(wallets.reduce((sum, { balance }) => sum + balance, staked)).toBe(
      NAMES.length * WELCOME_COINS + claimed,
    );
    const ends = records.filter(({ startedAt }) => startedAt).map(({ status }) => status);
    // Both endings must have occurred, or the sum would prove nothing about one of the ways in
    // which fees are paid back.
    expect(ends).toEqual(expect.arrayContaining(['finished', 'canceled']));
  });
}, 120_000);

test('table games rank by wins, among friends or everybody', async () => {
  for (const winner of ['nour', 'nour', 'badr', 'ali']) {
    await win(winner, 'reem');
    // Badr and Ali get one win each. The second between them settles their order: who had it first
    // ranks higher.
    await clock.advance(1000);
  }
  const names = ({ entries }: { entries: { name: string }[] }) => entries.map(({ name }) => name);
  const friends = await ranking('ali', 'game=chess&difficulty=hard&scope=friends');
  // Nour has the most wins but is no friend of Ali's, so Badr leads this list and Ali comes second
  // with his one win.
  expect([names(friends), friends.myRank, friends.myBest]).toEqual([['badr', 'ali'], 2, 1]);
  // Asked for another difficulty, the same wins are listed: for table games it makes no
  // difference.
  expect(names(await ranking('ali', 'game=chess&difficulty=easy&scope=global'))).toEqual([
    'nour',
    'badr',
    'ali',
  ]);
  // Reem has lost every match, and rank 0 stands for having no place.
  expect((await ranking('reem', 'game=chess&scope=global')).myRank).toBe(0);
});

test('a private person is ranked in the arcade for friends alone', async () => {
  await win('badr', 'reem');
  const setPrivate = (isPrivate: number) =>
    server().app.house.store.run(sql`UPDATE user SET isPrivate = ${isPrivate} WHERE id = ${ids.badr}`);
  await setPrivate(1);
  const seen = async (name: string) => (await ranking(name, 'game=chess&scope=global')).entries.length;
  // Even in the global ranking, Badr is seen only by himself and by Ali, his friend, but not by
  // Nour.
  expect([await seen('badr'), await seen('ali'), await seen('nour')]).toEqual([1, 1, 0]);
  // The person is shared with the tests that follow, so the setting has to be undone.
  await setPrivate(0);
});

test('a solo game keeps the best score of each difficulty, and gives neither coins nor wins', async () => {
  const post = (game: string, score: number) =>
    calls.ali('POST /api/mobile/arcade/leaderboard', {
      game,
      difficulty: 'hard',
      score,
      won: true,
      durationSec: 600,
    });
  expect([(await post('snake', 900)).body, (await post('snake', 300)).body]).toEqual([
    { myBest: 900 },
    { myBest: 900 },
  ]);
  // Wins at chess come from matches on the server and cannot be posted, and a score beyond belief
  // is turned down.
  expect([(await post('chess', 5)).status, (await post('snake', 1e12)).status]).toEqual([400, 422]);
  expect((await ranking('badr', 'game=snake&difficulty=hard')).entries).toMatchObject([
    { rank: 1, score: 900 },
  ]);
  expect((await ranking('ali', 'game=snake&difficulty=easy')).myBest).toBe(0);
  // The posted `won: true` must leave no trace in the wallet.
  expect(await wallet('ali')).toMatchObject({
    balance: WELCOME_COINS,
    challengeProgress: { played: 0, won: 0 },
  });
});
