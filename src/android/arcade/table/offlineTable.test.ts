/*
 * Plays offline matches through the same functions that the app's table store uses, and checks the
 * rooms that come out. Most tests walk a room value from step to step; the last drives the store
 * with its timers. Seeded chance makes those long matches repeatable, so a failure shows up again
 * on the next run.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { seeded } from '@/core/random';
import { sentence, withoutMarks } from '@/design/sentence';
import { detectBalootProjects } from '../baloot/projects';
import { lineOf } from '../ludo/board/scene';
import type { LudoEvent } from '../ludo/rules';
import type { Told } from '../seats';
import { TABLE_FACTS } from '../tableGames';
import { TURN_GAMES, type TurnGame } from './games';
import {
  botToPlay,
  createOfflineTable,
  type OfflineRoom,
  type OfflineTableSetup,
  playOffline,
  stepBot,
} from './offlineRoom';
import { offlineTable } from './offlineTable';
import { betweenRounds, eventLine, type TableState } from './room';
import { reactionTo } from './screen/reactions';

const WORDS = { you: 'You', bot: 'Bot', player: 'Player' };
/**
 * Read from the table of games itself, so a game added there is covered by the tests that loop
 * over this list.
 */
const GAMES = Object.keys(TURN_GAMES) as TurnGame[];

const setup = (game: TurnGame, more: Partial<OfflineTableSetup> = {}): OfflineTableSetup => ({
  game,
  bots: true,
  difficulty: 'easy',
  players: 2,
  teams: false,
  rules: '',
  ...more,
});

// Runs after failed tests too, so a faked clock does not leak into the next one.
afterEach(() => {
  vi.useRealTimers();
});

test.each([
  ...GAMES.map((game) => [game, ''] as const),
  ['tictactoe', 'quad'],
  ['tictactoe', 'infinity'],
  ['dots', '4'],
  ['whist', 'bid'],
  ['dominoes', 'all_fives'],
] as const)('bots play %s %s to its end, and wait between the rounds', (game, rules) => {
  const random = seeded(3);
  const dealt = createOfflineTable(setup(game, { rules }), WORDS, random);
  // The first seat is made a bot as well, since stepBot returns the room unchanged when a person
  // is on turn.
  let room: OfflineRoom = { ...dealt, seats: dealt.seats.map((seat) => ({ ...seat, isBot: true })) };
  // Each step raises the version by one, so a match that the bots never finish stops at 3000 and
  // fails on its status below.
  while (room.status === 'playing' && room.version < 3000) {
    if (betweenRounds(room.state.phase)) {
      // Between rounds turnSeat may still name somebody, yet neither a bot nor the viewer counts
      // as being on turn.
      expect([botToPlay(room), room.isMyTurn]).toEqual([false, false]);
      room = playOffline(room, 0, { action: game === 'dominoes' ? 'next_round' : 'next_hand' }, random).table;
    } else room = stepBot(room, 'easy', random);
  }
  expect(room).toMatchObject({ status: 'finished', matchTiming: { finishedAtMs: expect.any(Number) } });
});

test.each(
  GAMES.flatMap((game) => {
    // Games without bot levels add no row and so are not tested here.
    const levels = TABLE_FACTS[game].botLevels;
    return levels ? [[game, levels] as const] : [];
  }),
)('how well the bots of %s play is for their player to choose', (game, levels) => {
  // The states hold the time.
  vi.useFakeTimers();
  // The lowest and the highest level play from the same seed, so only the difficulty can make
  // their states differ.
  const played = [levels[0], levels[levels.length - 1]].map((difficulty) => {
    const random = seeded(1);
    const dealt = createOfflineTable(setup(game), WORDS, random);
    let room: OfflineRoom = { ...dealt, seats: dealt.seats.map((seat) => ({ ...seat, isBot: true })) };
    // A new room has version 1, so this allows at most 19 steps.
    while (room.status === 'playing' && room.version < 20) room = stepBot(room, difficulty, random);
    return JSON.stringify(room.state);
  });
  expect(played[0]).not.toBe(played[1]);
});

test.each([
  ['baloot', 1, ''],
  ['ludo', 4, ''],
  ['tile_run', 1, ''],
  ['whist', 1, ''],
  ['whist', 2, 'bid'],
  ['zemb_one', 3, ''],
] as const)('an Arabic reader follows a match of %s without a word of English', (game, seed, rules) => {
  const random = seeded(seed);
  const names = { you: 'أنت', bot: 'روبوت', player: 'لاعب' };
  let room = createOfflineTable(setup(game, { rules, teams: true, players: 4 }), names, random);
  room = { ...room, seats: room.seats.map((seat) => ({ ...seat, isBot: true })) };
  const read = new Set<string>();
  while (room.status === 'playing') {
    // Only the newest event is read after each step; the set below keeps each different sentence
    // once.
    const latest = (room.state as { events: Told[] } & TableState).events.at(-1);
    const line = latest && (game === 'ludo' ? lineOf(latest as LudoEvent) : eventLine(latest));
    if (line) read.add(withoutMarks(sentence(line, true)));
    room = betweenRounds(room.state.phase)
      ? playOffline(room, 0, { action: 'next_hand' }, random).table
      : stepBot(room, 'easy', random);
  }
  // Keeps the next check from passing on nothing: a match that told hardly any lines would also
  // contain no English.
  expect(read.size).toBeGreaterThan(10);
  // Nor does it count three to ten of a thing by its singular.
  expect([...read].filter((line) => /[A-Za-z]{2,}|(?<!\d)([3-9]|10) (أكلة|حجر|خطوة)/.test(line))).toEqual([]);
});

test.each(GAMES)('%s refuses a move whose fields are nonsense, and stays as it was', (game) => {
  const room = createOfflineTable(setup(game, { rules: 'bid' }), WORDS, seeded(1));
  const fields = 'move column index tileId end nextTableTileIds cardId tokenIndex bid tricks suit'.split(' ');
  // Four actions with six values make 24 bad moves for each game, every field holding the same
  // value at once.
  for (const action of ['move', 'bid', 'play_card', 'what']) {
    for (const value of [undefined, null, '__proto__', 1.5, [[{}]], { length: 1 }]) {
      const move = { action, ...Object.fromEntries(fields.map((field) => [field, value])) };
      const { table, error } = playOffline(room, room.turnSeat, move);
      // Identity matters, not just equal content: a refused move has to answer the very room it
      // was given.
      expect([table === room, typeof error]).toEqual([true, 'string']);
    }
  }
});

test('seats are named by their order, and friends on one phone each get their turn', () => {
  const seatsOf = (room: OfflineRoom) => room.seats.map(({ seatIndex, name }) => `${seatIndex} ${name}`);
  // Two players sit at 0 and 2, but the bot's number follows its order and not its seat, hence
  // "Bot 1" at seat 2.
  expect(seatsOf(createOfflineTable(setup('ludo'), WORDS))).toEqual(['0 You', '2 Bot 1']);
  const friends = createOfflineTable(setup('dots', { bots: false, rules: '6' }), WORDS);
  expect(seatsOf(friends)).toEqual(['0 Player 1', '2 Player 2']);
  const { table } = playOffline(friends, 0, { action: 'claim_edge', kind: 'v', index: 41 });
  // Without bots the viewer is whoever is on turn, so after the first friend's move mySeat passes
  // to 2.
  expect(table).toMatchObject({ mySeat: 2, isMyTurn: true, version: 2 });
});

test('of a project that is hidden nobody hears', () => {
  const dealt = createOfflineTable(setup('baloot'), WORDS, seeded(1));
  const run = (['7', '8', '9'] as const).map((rank) => ({ id: `${rank}S`, rank, suit: 'S' as const }));
  const projects = [detectBalootProjects(run, 'sun', null), [], [], []];
  // Puts seat 0 straight into the play phase with a project to declare, instead of playing a match
  // until one turns up.
  const secret = { ...dealt.secret, phase: 'play', mode: 'sun', turnSeat: 0, projects };
  const room: OfflineRoom = { ...dealt, secret };
  const cueAfter = (declare: boolean) => {
    const { table, error } = playOffline(room, 0, { action: 'declare_projects', declare });
    // A refusal takes the place of the cue, so it cannot pass for the expected undefined.
    return error ?? reactionTo(table, room, true).cue;
  };
  expect([cueAfter(true), cueAfter(false)]).toEqual(['card', undefined]);
});

test('a bot moves after its pause, but never into a new match or a closed screen', async () => {
  vi.useFakeTimers();
  const match = offlineTable(setup('tictactoe'), WORDS);
  const versionAfter = async (ms: number) => {
    // The async form also lets promises settle, which the bot's step needs after its timer has
    // fired.
    await vi.advanceTimersByTimeAsync(ms);
    return match.held.get().table.version;
  };
  // Until the table is opened no bot is asked to move.
  const close = match.open();
  match.play({ action: 'move', index: 4 });
  match.play({ action: 'move', index: 0 });
  expect(match.held.get().error).toBe('Wait for your turn.');
  // The player's move made version 2 and the refused one left it there. At 549 ms the bot is still
  // waiting; one more millisecond brings version 3.
  expect([await versionAfter(549), await versionAfter(1)]).toEqual([2, 3]);

  // A rematch leaves a fresh room at version 1, and closing leaves the player's move at 2. The
  // rematch has to come first, because after closing no bot would move anyway.
  for (const [interrupt, version] of [
    [match.rematch, 1],
    [close, 2],
  ] as const) {
    match.rematch();
    match.play({ action: 'move', index: 4 });
    interrupt();
    // Far beyond the 550 ms pause, so a bot that was not called off would have raised the version
    // by now.
    expect(await versionAfter(5000)).toBe(version);
  }
});
