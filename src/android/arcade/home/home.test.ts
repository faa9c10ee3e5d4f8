/*
 * Checks the logic behind the home without rendering anything: the choices for a new table, the
 * list of open tables and its wording, the stats line, the favourites and the backdrop. Rooms and
 * seats are partial objects cast to their types, holding just the fields these cases need. Wording
 * is compared in English through sentence, with one check on the Arabic side. The favourites test
 * works on the module's shared store, so the order of its steps is part of the test.
 */
import { describe, expect, test } from 'vitest';
import { fakeBrowser } from '@/core/fakes';
import { type Pair, sentence } from '@/design/sentence';
import type { ArcadeGame } from '../catalogue';
import { EMPTY } from '../progress';
import type { ArcadeRoom, ArcadeSeat } from '../table/room';
import { dashGrid, dashGroups, LEVEL, steer } from './dashField';
import { favouriteGames, toggleFavourite } from './favouritesStore';
import {
  DEFAULT_CHOICES,
  newRoomRequest,
  offlineParams,
  type TableChoices,
  TWO_VS_TWO,
  totalPrize,
} from './newTableChoices';
import { hostName, openTables, searchTables, standing } from './openTables';
import { statsLine } from './statsLine';

const english = (pair: Pair) => sentence(pair, false);

describe('a new table', () => {
  // Unchanged defaults are an online table for 2 with a fee of 100, so a row that names no fee
  // expects a multiple of 100.
  const chosen = (changes: Partial<TableChoices>) => ({ ...DEFAULT_CHOICES, ...changes });

  // Choices that do not fit the game must be bent to it. Chess clamps 2 vs 2 (5) to 2 seats, so
  // 200; dominoes does not offer 'bid' online and falls back to 'classic'; a private ludo table
  // drops its spectators. Mafia and watertower leave maxPlayers undefined, and their prizes count
  // 7 and 10 players: 7 × 100 and 10 × 250.
  test.each<[ArcadeGame, Partial<TableChoices>, object, number]>([
    [
      'mafia',
      { players: TWO_VS_TWO, spectators: true },
      { maxPlayers: undefined, teamMode: false, allowSpectators: false },
      700,
    ],
    ['watertower', { entryFee: 250 }, { maxPlayers: undefined }, 2500],
    ['whist', { rule: 'bid' }, { maxPlayers: 4, teamMode: true, mode: 'bid' }, 400],
    [
      'chess',
      { players: TWO_VS_TWO, spectators: true },
      { maxPlayers: 2, teamMode: false, allowSpectators: true },
      200,
    ],
    ['dots', { players: TWO_VS_TWO }, { maxPlayers: 4, teamMode: true, mode: undefined }, 400],
    ['dominoes', { rule: 'bid', players: 3, entryFee: 0 }, { maxPlayers: 3, mode: 'classic' }, 0],
    ['ludo', { spectators: true, isPrivate: true }, { allowSpectators: false, isPrivate: true }, 200],
  ])('online: %s with %o', (game, changes, request, prize) => {
    expect(newRoomRequest(game, chosen(changes))).toMatchObject(request);
    expect(totalPrize(game, chosen(changes))).toBe(prize);
  });

  // Whist gets bots although they were declined, since its hands are hidden. Dots keeps the 4
  // seats of 2 vs 2 but loses the teams, which ludo has offline; tile_run turns 'hard' into
  // 'normal'.
  test.each<[ArcadeGame, Partial<TableChoices>, object]>([
    [
      'whist',
      { bots: false, difficulty: 'hard' },
      { players: '4', bots: '1', teams: '0', difficulty: 'hard' },
    ],
    ['dots', { bots: false, players: TWO_VS_TWO }, { players: '4', bots: '0', teams: '0', rules: '5' }],
    ['ludo', { players: TWO_VS_TWO }, { players: '4', teams: '1', rules: '' }],
    ['tile_run', { difficulty: 'hard' }, { difficulty: 'normal' }],
  ])('on this phone: %s with %o', (game, changes, params) => {
    expect(offlineParams(game, chosen({ ...changes, online: false }))).toMatchObject(params);
  });
});

describe('open tables', () => {
  // Sami, in seat 1, is the host, and that is the name expected wherever the host is shown.
  const seats = ['Noura', 'Sami', 'Hind', 'Omar'].map(
    (name, seatIndex) => ({ name, seatIndex, isHost: seatIndex === 1 }) as ArcadeSeat,
  );
  // By default a full chess lobby in which the player has no seat. The code is the id in capitals,
  // so a search by code can be read off the id.
  const room = (id: string, changes: Partial<ArcadeRoom> = {}) =>
    ({
      id,
      code: id.toUpperCase(),
      game: 'chess',
      status: 'lobby',
      maxPlayers: 4,
      seats,
      mySeat: null,
      winnerSeat: null,
      winnerTeam: null,
      state: {},
      ...changes,
    }) as ArcadeRoom;

  test('those that wait for the player come first, and closed ones are left out', () => {
    const rooms = [
      room('lobby'),
      room('watch', { status: 'playing', allowSpectators: true }),
      room('closed', { status: 'playing' }),
      room('over', { status: 'finished', mySeat: 0 }),
      room('canceled', { status: 'canceled', mySeat: 0 }),
      room('solo', { game: 'snake' }),
      room('left', { version: 2 }),
      room('leaving', { mySeat: 1, version: 1 }),
      room('rejoined', { mySeat: 1, version: 3 }),
      room('turn', { status: 'playing', mySeat: 1, isMyTurn: true }),
    ];
    // The tables as they stood when the player gave them up, at version 1. 'leaving' is no newer
    // and stays hidden; 'rejoined' is newer and has a seat, so it returns; 'left' is newer but has
    // no seat, so it does not.
    const removed = ['left', 'leaving', 'rejoined'].map((id) => room(id, { mySeat: 1, version: 1 }));
    const tables = openTables(rooms, removed);
    expect(tables.map(({ id }) => id)).toEqual(['turn', 'over', 'rejoined', 'lobby', 'watch']);
    const found = (query: string) => searchTables(tables, query, english).map(({ id }) => id);
    // 'ATC' matches inside a code. Hind sits at all five tables and all five are chess, yet three
    // come back, the first three in list order.
    expect([found('ATC'), found('HIND'), found('CHE').length, found('ZZ')]).toEqual([
      ['watch'],
      ['turn', 'over', 'rejoined'],
      3,
      [],
    ]);
    // No seat is marked as host here, so the storyteller's name is used; the room without seats
    // falls back to its code.
    const told = room('told', { seats: [{ ...seats[0], isHost: false }], storyteller: 'Rami' });
    const hosts = [rooms[0], room('empty', { seats: [] }), told].map(hostName);
    expect(hosts).toEqual(['Sami', 'EMPTY', 'Rami']);
    expect(searchTables(openTables([told], []), 'rami', english)).toEqual([told]);
  });

  // Winner seat 9 does not exist, so the host's name stands in. Four of five seats taken must read
  // as a singular 'seat'.
  test.each<[Partial<ArcadeRoom>, string]>([
    [{}, '0 seats left'],
    [{ maxPlayers: 5 }, '1 seat left'],
    [{ status: 'playing' }, 'playing'],
    // A neighbour's glance must not learn who acts by night.
    [{ status: 'playing', game: 'mafia', isMyTurn: true, state: { phase: 'night' } }, 'playing'],
    [
      { status: 'finished', winnerSeat: 0, seats: [{ ...seats[0], name: 'Bot 2', isBot: true }] },
      'Bot 2 won',
    ],
    [{ status: 'finished', isMyTurn: true }, 'your turn'],
    [{ status: 'finished', winnerSeat: 0 }, 'Noura won'],
    [{ status: 'finished', winnerSeat: 9 }, 'Sami won'],
    [{ status: 'finished' }, 'A draw'],
    [{ status: 'finished', teamMode: true, winnerTeam: 0 }, 'Noura won'],
    [
      { status: 'finished', game: 'mafia', state: { phase: 'finished', winnerTeam: 'town' } as never },
      'the town won',
    ],
  ])('%o reads "%s"', (changes, text) => {
    const line = standing(room('one', changes));
    expect(english(line)).toBe(text);
    // Matters for the row won by 'Bot 2': the Arabic line must not carry the English word.
    expect(sentence(line, true)).not.toContain('Bot');
  });
});

// Wins replace the played count once there is one. A streak of 3 shows when the last play was the
// day before, and not when it was eight days earlier.
test.each([
  [{}, 'Ready to play'],
  [{ games: { dots: { played: 3, wins: 0, streak: 0, best: 0 } } }, '3 played'],
  [
    { games: { dots: { played: 3, wins: 1, streak: 0, best: 1 } }, playStreak: 3, lastPlayDay: '2026-03-01' },
    '1 win',
  ],
  [
    {
      games: { dots: { played: 3, wins: 2, streak: 0, best: 1 } },
      bestRank: 4,
      playStreak: 3,
      lastPlayDay: '2026-03-08',
    },
    '2 wins · #4 · 🔥 3',
  ],
])('the line under the name: %#', (changes, text) => {
  expect(statsLine({ ...EMPTY, ...changes }, '2026-03-09', english)).toBe(text);
});

test('a favourite that is added before the stored ones are read pushes out only the oldest', async () => {
  const { held } = fakeBrowser();
  const key = 'zemb.arcade.favourites.v1';
  // Two entries must be dropped before the cut to four; if they counted, they would push snake and
  // ludo out.
  held.set(key, 'chess,wizards_chess,nothing,snake,ludo,baloot');
  // Called before load on purpose: the tap has to be merged with the stored list, not overwrite
  // it.
  toggleFavourite('dots');
  await favouriteGames.load();
  expect(held.get(key)).toBe('dots,chess,snake,ludo');
  toggleFavourite('snake');
  expect(favouriteGames.get()).toEqual(['dots', 'chess', 'ludo']);
});

describe('the backdrop', () => {
  // The first reading sets the rest at 0.3, and 0.72 is a full turn of 0.42 from there. The rest
  // closes 0.004 of the gap with each reading, and 0.996 to the power of 173 is about 0.5, so half
  // the lean is left. The second axis never turns and stays at exactly 0.
  test('a turn of the phone steers at once, and fades when it is held', () => {
    const hold = (readings: number) =>
      Array.from({ length: readings }).reduce<typeof LEVEL>(
        (held) => steer(held, [0.72, 1]),
        steer(LEVEL, [0.3, 1]),
      ).tilt;
    expect(hold(15)[0]).toBeGreaterThan(0.9);
    expect(hold(173)).toEqual([expect.closeTo(0.5, 1), 0]);
  });

  test('every cell is drawn once, and the brightest dashes lie on the ring', () => {
    const groups = dashGroups(dashGrid(390, 844), 0, LEVEL.tilt);
    // A width of 2 marks the brightest band: 0.8 + 0.6 × 2. Each dash adds one M to a path, so
    // counting them counts dashes.
    const starts = (bright: boolean) =>
      groups
        .filter(({ width }) => (width === 2) === bright)
        .flatMap(({ path }) => [...path.matchAll(/M(\S+) ([^L]+)/g)]);
    // 390 / 24 is 16.25 and 844 / 24 is about 35.2; counting from 0, that makes 17 columns and 36
    // rows.
    expect(starts(true).length + starts(false).length).toBe(17 * 36);
    // At time 0 without tilt the centre lies at half the width and about 0.566 of the height,
    // since 0.45 + 0.12 × sin(1.3) is 0.566, and the radius is 0.55 of the shorter side.
    const offRing = starts(true).map(([, x, y]) =>
      Math.abs(Math.hypot(+x - 195, +y - 0.566 * 844) - 0.55 * 390),
    );
    expect(offRing.length).toBeGreaterThan(100);
    // The brightest band needs a glow of at least 2/3, which reaches about 57 from the ring, and
    // the push moves a dash by at most 8.1 more.
    expect(Math.max(...offRing)).toBeLessThan(66);
  });
});
