// What everybody may know of a table. The rest must not be noticed on any phone but its owner's, so the version that all
// see, the news that go out and the sounds that phones make follow this alone.

import type { Seat } from '@/android/arcade/seats';
import type { ArcadeRoom } from '@/android/arcade/table/room';
import { GAMES } from './games';
import type { MatchView } from './games/game';
import { isWorthCounting } from './stakes';
import { dealOf, playersOf, storytellerOf, type Table } from './table';

export const viewOf = (table: Table, viewer: Seat | null, now: number): MatchView =>
  table.match
    ? GAMES[table.game].view(table.match, viewer, now)
    : { state: GAMES[table.game].lobby(dealOf(table)), turnSeat: table.places[0], isMyTurn: false };

/** The fields of a room that are the same for all who may look at it. */
export const openFields = (table: Table, now: number) =>
  ({
    id: table.id,
    code: table.code,
    game: table.game,
    hostUserId: table.hostId,
    maxPlayers: table.places.length,
    teamMode: table.teamMode,
    status: table.status,
    activeSeats: table.places,
    isPrivate: table.isPrivate,
    postId: table.postId,
    storyteller: storytellerOf(table)?.name,
    entryFee: table.entryFee,
    matchTiming: table.startedAt
      ? { startedAtMs: table.startedAt, finishedAtMs: table.finishedAt ?? null, serverNowMs: now }
      : undefined,
    winnerSeat: table.outcome?.winnerSeat ?? null,
    winnerTeam: table.outcome?.winnerTeam ?? null,
    counts: table.outcome && isWorthCounting(table, table.outcome.winners),
  }) satisfies Partial<ArcadeRoom>;

/** Differs once anything has changed that everybody may know. */
export function openSide(table: Table, now: number): string {
  const people = playersOf(table).map(({ seatIndex, userId, name }) => [seatIndex, userId, name]);
  return JSON.stringify([openFields(table, now), viewOf(table, null, now), people, table.spectators]);
}
