// A table on this phone, as a value: every move and every bot's step gives a new room of the server's shape.

import type { Random } from '@/core/random';
import { isFixedTeams } from '../catalogue';
import type { Difficulty } from '../difficulty';
import { type Seat, teamIndexOf } from '../seats';
import type { Moment, TurnState } from './game';
import { TURN_GAMES, type TurnGame } from './games';
import { type ArcadeRoom, type ArcadeSeat, betweenRounds, isSecret, type TableMove } from './room';

export interface OfflineTableSetup {
  game: TurnGame;
  /** Every seat but the first is a bot. Without bots, friends pass the phone. */
  bots: boolean;
  difficulty: Difficulty;
  players: number;
  teams: boolean;
  /** A variant of the game, or "" for its usual rules. */
  rules: string;
}

/** The words that the seats are named with. */
export interface SeatWords {
  you: string;
  bot: string;
  player: string;
}

export interface OfflineRoom extends ArcadeRoom {
  game: TurnGame;
  secret: TurnState;
}

/** What stays the same from step to step. */
type Table = Omit<
  OfflineRoom,
  'state' | 'secret' | 'status' | 'turnSeat' | 'winnerSeat' | 'winnerTeam' | 'mySeat' | 'isMyTurn'
>;

function view(table: Table, secret: TurnState): OfflineRoom {
  const { project, extras } = TURN_GAMES[table.game];
  const { turnSeat, phase } = secret;
  const finished = phase === 'finished';
  // Friends who pass the phone each see it as their own while they are on turn.
  const mySeat = table.seats.some((seat) => seat.isBot) ? table.seats[0].seatIndex : turnSeat;
  const now = Date.now();
  // Nobody is hurried on their own phone.
  const unhurried = { turnDeadlineAt: null };
  const state = { ...project(secret, mySeat, now), ...unhurried };
  return {
    ...table,
    ...extras?.(secret, mySeat),
    ...unhurried,
    matchTiming: {
      startedAtMs: table.matchTiming?.startedAtMs ?? now,
      finishedAtMs: finished ? (table.matchTiming?.finishedAtMs ?? now) : null,
      serverNowMs: now,
    },
    state,
    secret,
    status: finished ? 'finished' : 'playing',
    turnSeat,
    winnerSeat: finished ? secret.winnerSeat : null,
    winnerTeam: finished && table.teamMode ? (secret.winnerTeam ?? null) : null,
    mySeat,
    isMyTurn: !finished && !betweenRounds(phase) && turnSeat === mySeat,
  };
}

function following(room: OfflineRoom, secret: TurnState, move?: TableMove): OfflineRoom {
  const { version, openVersion = version } = room;
  const noticed = move && isSecret(room, move) ? 0 : 1;
  return view({ ...room, version: version + 1, openVersion: openVersion + noticed }, secret);
}

const momentAt = (seats: ArcadeSeat[], random: Random): Moment => ({
  now: Date.now(),
  random,
  nameOf: (seat) => seats.find(({ seatIndex }) => seatIndex === seat)?.name ?? '',
});

export function createOfflineTable(
  { game, bots, players, teams, rules }: OfflineTableSetup,
  names: SeatWords,
  random: Random = Math.random,
): OfflineRoom {
  const { create, places } = TURN_GAMES[game];
  const secret = create({ seats: places(players), teams, rules }, momentAt([], random));
  const teamMode = isFixedTeams(game) || teams;
  const nameAt = (position: number) => {
    if (!bots) return `${names.player} ${position + 1}`;
    return position === 0 ? names.you : `${names.bot} ${position}`;
  };
  const seats = secret.activeSeats.map((seatIndex, position) => ({
    seatIndex,
    userId: null,
    name: nameAt(position),
    avatarUrl: null,
    isBot: bots && position > 0,
    isHost: position === 0,
    teamIndex: teamMode ? teamIndexOf(seatIndex) : null,
  }));
  const closed = { id: 'offline', code: '', hostUserId: '', canJoin: false, canStart: false };
  return view({ ...closed, game, maxPlayers: seats.length, teamMode, version: 1, seats }, secret);
}

/** A refused move answers the very same room. */
export function playOffline(
  room: OfflineRoom,
  seat: Seat,
  move: TableMove,
  random: Random = Math.random,
): { table: OfflineRoom; error?: string } {
  const { state, error } = TURN_GAMES[room.game].act(room.secret, seat, move, momentAt(room.seats, random));
  return error ? { table: room, error } : { table: following(room, state, move) };
}

export const botToPlay = (room: OfflineRoom): boolean =>
  room.status === 'playing' &&
  !betweenRounds(room.secret.phase) &&
  room.seats.some(({ seatIndex, isBot }) => isBot && seatIndex === room.turnSeat);

export const botPause = (room: OfflineRoom): number => TURN_GAMES[room.game].pause(room.secret);

export function stepBot(
  room: OfflineRoom,
  difficulty: Difficulty,
  random: Random = Math.random,
): OfflineRoom {
  if (!botToPlay(room)) return room;
  const at = momentAt(room.seats, random);
  return following(room, TURN_GAMES[room.game].bot(room.secret, room.turnSeat, difficulty, at));
}

/** The same step, but a long search lets the screen go on drawing. */
export async function stepBotSlowly(
  room: OfflineRoom,
  difficulty: Difficulty,
  random: Random = Math.random,
): Promise<OfflineRoom> {
  const { search } = TURN_GAMES[room.game];
  if (botToPlay(room) && search) {
    const move = await search(room.secret, difficulty, random).catch(() => null);
    if (move) return playOffline(room, room.turnSeat, move, random).table;
  }
  return stepBot(room, difficulty, random);
}
