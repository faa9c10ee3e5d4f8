/*
 * These tests pin down, without a server or a rendered screen, the wording of turns and results,
 * the reactions to a new room, the unasked Ludo move, the lobby rules and the reading of offline
 * setups. The room cases all grow from one offline table of Dots, `dealt`, which `room` and `over`
 * copy with the fields that a case is about. Nothing writes to that shared table, so the tests can
 * run in any order.
 */
import { expect, test } from 'vitest';
import { sentence } from '@/design/sentence';
import { managesBots, readyToStart } from '../lobby/lobbyRules';
import { createOfflineTable } from '../offlineRoom';
import { offlineSetupOf } from '../offlineSetup';
import type { ArcadeRoom } from '../room';
import { obviousToken, reactionTo } from './reactions';
import { leaversLine, matchDuration, resultHeadline, statusLine, winnersLine } from './standing';

const dealt = createOfflineTable(offlineSetupOf({ game: 'dots', players: '4', bots: '0' })!, {
  you: '',
  bot: '',
  player: 'P',
});
/**
 * The merge is shallow: a `state` given by a case replaces the dealt one whole, so it must hold
 * whatever the tested path reads. The cast lets such partial states through.
 */
const room = (fields: Partial<ArcadeRoom<object>>) => ({ ...dealt, ...fields }) as ArcadeRoom;
/**
 * The case's own fields come last and win over the finished defaults. Without a `mySeat` the
 * viewer is seat 0, as dealt.
 */
const over = (fields: Partial<ArcadeRoom<object>>) =>
  room({ status: 'finished', isMyTurn: false, ...fields });

/**
 * Team 0 is seats 0 and 2. Being 0, it also shows that a winning team is told apart from null and
 * not by truthiness.
 */
const teamA = { teamMode: true, winnerSeat: 0, winnerTeam: 0 } as const;
/**
 * The winning side stands in `state` here, not on the room. Seats 1 and 3 are Mafia, so the dealt
 * viewer in seat 0 is on the losing side.
 */
const mafiaWon = {
  game: 'mafia',
  winnerSeat: 1,
  state: { winnerTeam: 'mafia', players: [1, 3].map((seatIndex) => ({ seatIndex, role: 'mafia' })) },
};

// Each row gives the room's fields, the status line, the headline and the winners. In the last row
// the viewer in seat 2 gave up: Team A still wins, but the wording turns neutral and P 3 drops out
// of the winners.
test.each([
  [{ winnerSeat: null }, 'A draw', 'Draw', ''],
  [{ winnerSeat: 0 }, 'You win', 'You won', 'P 1'],
  [{ winnerSeat: 0, mySeat: 1 }, 'P 1 wins', 'Match complete', 'P 1'],
  [{ ...teamA, mySeat: 2 }, 'Your team wins', 'Our team won', 'P 1 · P 3'],
  [{ ...teamA, mySeat: 3 }, 'Their team wins', 'Team A won', 'P 1 · P 3'],
  [{ ...teamA, mySeat: null }, 'Team A wins', 'Team A won', 'P 1 · P 3'],
  [{ ...teamA, mySeat: 2, state: { forfeitedSeats: [2] } }, 'Team A wins', 'Team A won', 'P 1'],
])('a match that ended as %j', (ending, status, headline, winners) => {
  const ended = over(ending);
  // The status goes through `sentence` because it may hold a {name} to fill in. The headlines have
  // no such gap, so their first text is compared as it is.
  expect([
    sentence(statusLine(ended, false), false),
    resultHeadline(ended, false)[0],
    winnersLine(ended),
  ]).toEqual([status, headline, winners]);
});

// Seats 1 and 3 both forfeited, but only seat 1 has `hasLeft`, and that flag alone decides who is
// named. Seat 1 does not read its own name, and a viewer without a seat sees P 2 as well.
test('who gave up is named to the others, but not with a partner who did not', () => {
  const seats = dealt.seats.map((seat) => ({ ...seat, hasLeft: seat.seatIndex === 1 }));
  const left = (mySeat: number | null) =>
    leaversLine(over({ ...teamA, seats, mySeat, state: { forfeitedSeats: [1, 3] } }));
  expect([0, 1, 3, null].map(left)).toEqual(['P 2', '', 'P 2', 'P 2']);
});

test('a social game is won by a side', () => {
  expect(resultHeadline(over({ ...mafiaWon, mySeat: 3 }), false)[0]).toBe('Our team won');
  expect(resultHeadline(over({ ...mafiaWon, mySeat: 0 }), false)[0]).toBe('The Mafia won');
  expect(winnersLine(over(mafiaWon))).toBe('P 2 · P 4');
  // Seat 3 belongs to the winning side but gave up, so it gets the neutral headline, and its match
  // counts as lost: `won` is false, not undefined.
  const givenUp = over({ ...mafiaWon, mySeat: 3, state: { ...mafiaWon.state, forfeitedSeats: [3] } });
  expect(resultHeadline(givenUp, false)[0]).toBe('The Mafia won');
  expect(reactionTo(givenUp, room({}), false).won).toBe(false);
});

// False and undefined differ here: false is a lost or drawn match that counts, undefined is one
// that is not this viewer's to count. The undefined cases are a match already over before, a
// viewer without a seat, and a phone passed around, which has no single viewer.
test('only a player who saw the match end has it counted', () => {
  const won = (ended: ArcadeRoom, before = room({}), offline = false) =>
    reactionTo(ended, before, offline).won;
  expect(won(over({ ...teamA, mySeat: 2 }))).toBe(true);
  expect(won(over({ winnerSeat: null }))).toBe(false);
  expect(won(over({ winnerSeat: 0 }), over({}))).toBeUndefined();
  expect(won(over({ winnerSeat: 0, mySeat: null }))).toBeUndefined();
  expect(won(over({ winnerSeat: 0 }), room({}), true)).toBeUndefined();
  // Seat -1 is the Storyteller's: neither a result nor a cue comes back, although the match has
  // just ended.
  expect(reactionTo(over({ ...mafiaWon, mySeat: -1 }), room({}), false)).toEqual({ turnBegan: false });
});

test('a move is heard, and the own turn felt', () => {
  const moved = room({ game: 'whist', version: 2 });
  expect(reactionTo(moved, room({ isMyTurn: false }), false)).toEqual({ turnBegan: true, cue: 'card' });
  // The copy is a new object with the same version, so nothing is heard: rooms are compared by
  // version, not by identity.
  expect(reactionTo({ ...moved }, moved, false)).toEqual({ turnBegan: false });
});

// `isMyTurn` is already true at night, yet the turn is felt to begin only by day. A buzz in the
// dark would tell the others in the room who has a role to play.
test('no player is felt to act by night, and the day wakes everybody alike', () => {
  const [evening, night, day] = ['vote', 'night', 'day'].map((phase) =>
    room({ game: 'mafia', isMyTurn: phase !== 'vote', state: { phase } }),
  );
  expect([reactionTo(night, evening, false).turnBegan, reactionTo(day, night, false).turnBegan]).toEqual([
    false,
    true,
  ]);
});

test('Ludo moves unasked only when the choice cannot matter', () => {
  const state = { tokens: { 0: [4, -1, -1, 9], 2: [7, 3, 5, 7] } };
  const ludo = (legalTokens: number[], controllingSeat = 0) =>
    obviousToken(room({ game: 'ludo', state, legalTokens, controllingSeat }));
  // Tokens 1 and 2 both stand at -1, so the first is moved. Tokens 0 and 3 of seat 0 stand at 4
  // and 9, a real choice. A single legal token is not answered either. For seat 2 both stand at 7,
  // and the answer 0 is a token, not a missing one.
  expect([ludo([1, 2]), ludo([0, 3]), ludo([1]), ludo([0, 3], 2)]).toEqual([1, null, null, 0]);
});

test('durations', () => {
  // 3,725 seconds are 1 hour, 2 minutes and 5 seconds; 65.9 seconds round down to 65; a negative
  // span is held at zero.
  expect([3_725_000, 65_900, -5].map(matchDuration)).toEqual(['1:02:05', '01:05', '00:00']);
});

test('a lobby starts with enough people, and only its host seats bots', () => {
  const three = dealt.seats.map((seat) => ({ ...seat, isBot: seat.seatIndex === 3 }));
  // In order: four people at Dots may start; teams with one bot among them may not; four are too
  // few for Mafia, which takes five; two people and a bot will do for chess.
  const lobbies = [
    {},
    { teamMode: true, seats: three },
    { game: 'mafia' },
    { game: 'chess', seats: three.slice(1) },
  ];
  expect(lobbies.map((fields) => readyToStart(room(fields)))).toEqual([true, false, false, true]);
  const viewers = [{}, { mySeat: 1 }, { game: 'chess' }, { game: 'watertower' }];
  expect(viewers.map((fields) => managesBots(room(fields)))).toEqual([true, false, false, false]);
});

test.each([
  [
    { game: 'dots', players: '7', teams: '1', rules: 'quad' },
    { players: 4, teams: false, rules: '', bots: true },
  ],
  [
    { game: 'ludo', players: 'abc', teams: '1', difficulty: 'x' },
    { teams: true, players: 2, difficulty: 'normal' },
  ],
  [{ game: 'dominoes', players: '2.5' }, { players: 2 }],
  [
    { game: 'tictactoe', players: '3', rules: 'quad', bots: '0' },
    { players: 2, rules: 'quad', bots: false },
  ],
])('the address %j makes a sound table', (params, setup) => {
  // Only the listed fields are compared. Seven players at Dots come down to its most, 4, while
  // 'abc' and '2.5' both end at 2.
  expect(offlineSetupOf(params)).toMatchObject(setup);
});

test('games that need a server have no table on this phone', () => {
  // Three different reasons for null: roles that need a server, a name that is not among the table
  // games, and no name at all.
  expect(['mafia', 'snake', undefined].map((game) => offlineSetupOf({ game }))).toEqual([null, null, null]);
});
