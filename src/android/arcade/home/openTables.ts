// The open tables as the home lists them: which, in what order, and what each row says.
import { searchable } from '@/core/searchable';
import type { Pair } from '@/design/sentence';
import { type ArcadeGame, GAME_NAMES, isArcadeGame, isOnlineOnly, socialWin } from '../catalogue';
import { type ArcadeRoom, briefly, calledAt, isOpenlyOnTurn, isOutOfMatch, seatAt } from '../table/room';

export type OpenTable = ArcadeRoom & { game: ArcadeGame };

export const isSeated = (room: ArcadeRoom): boolean => room.mySeat !== null;

const isOpen = (room: ArcadeRoom): room is OpenTable =>
  isArcadeGame(room.game) &&
  room.status !== 'canceled' &&
  (isSeated(room) || room.status === 'lobby' || (room.status === 'playing' && !!room.allowSpectators));

const urgency = (room: ArcadeRoom) => (isOpenlyOnTurn(room) ? 2 : isSeated(room) ? 1 : 0);

/** Whoever left a table may have sat down there again since. */
function isGone(room: ArcadeRoom, removed: ArcadeRoom[]): boolean {
  const left = removed.findLast(({ id }) => id === room.id);
  return left !== undefined && (room.version <= left.version || !isSeated(room) || isOutOfMatch(room));
}

/** The tables to play, join or watch: those that wait for the player first, then the player's own. */
export const openTables = (rooms: ArcadeRoom[], removed: ArcadeRoom[]): OpenTable[] =>
  rooms
    .filter(isOpen)
    .filter((room) => !isGone(room, removed))
    .sort((one, other) => urgency(other) - urgency(one));

/** A Storyteller hosts without a seat. */
export const hostSeat = ({ seats, storyteller }: ArcadeRoom) =>
  seats.find((seat) => seat.isHost) ?? (storyteller ? undefined : seats.at(0));

export const hostName = (room: ArcadeRoom): string => hostSeat(room)?.name ?? room.storyteller ?? room.code;

const SIDES: Partial<Record<string, Pair>> = {
  town: ['the town won', 'فازت المدينة'],
  mafia: ['the Mafia won', 'فازت المافيا'],
  good: ['good won', 'فاز الخير'],
  evil: ['evil won', 'فاز الشر'],
};

function result(room: ArcadeRoom): Pair {
  if (isOnlineOnly(room.game)) return SIDES[socialWin(room)?.team ?? ''] ?? ['finished', 'انتهت'];
  // A team is named after its first player, whose seat has the team's number.
  const place = room.winnerSeat ?? room.winnerTeam;
  if (place === null) return ['A draw', 'تعادل'];
  const winner = seatAt(room, place);
  return ['{name} won', 'فاز {name}', { name: winner ? calledAt(winner) : briefly(hostName(room)) }];
}

/** How a table stands, from the player's side. */
export function standing(room: ArcadeRoom): Pair {
  if (isOpenlyOnTurn(room)) return ['your turn', 'دورك'];
  if (room.status === 'finished') return result(room);
  if (room.status !== 'lobby') return ['playing', 'شغّالة'];
  const left = Math.max(0, room.maxPlayers - room.seats.length);
  return [left === 1 ? '{left} seat left' : '{left} seats left', 'المقاعد الباقية: {left}', { left }];
}

/** What a tap on the table does. */
export const invitation = (room: ArcadeRoom): Pair =>
  isSeated(room) ? ['Play', 'العب'] : room.status === 'playing' ? ['Watch', 'تفرّج'] : ['Join', 'ادخل'];

/** The first three tables whose code, game or players hold a query. */
export const searchTables = (tables: OpenTable[], query: string, pick: (pair: Pair) => string): OpenTable[] =>
  tables
    .filter((room) =>
      [room.code, pick(GAME_NAMES[room.game]), hostName(room), ...room.seats.map(({ name }) => name)].some(
        (text) => searchable(text).includes(searchable(query)),
      ),
    )
    .slice(0, 3);
