// A table as one viewer may see it. Nothing else of a table leaves the server.
import { isOnlineOnly } from '@/android/arcade/catalogue';
import { teamIndexOf } from '@/android/arcade/seats';
import type { ArcadeRoom, ArcadeSeat } from '@/android/arcade/table/room';
import { clock } from '../base/clock';
import { anyOf, sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { hasBlocked } from '../people/blocks';
import { mayLeave } from './lobby';
import { openFields, viewOf } from './openSide';
import { openPlaces, playersOf, type Sitter, seatOf, type Table, tableIsGone, versionFor } from './table';
import { voiceOf } from './voice/voiceRooms';

/** Somebody at a table, and how they stand to the viewer. */
interface Acquaintance {
  id: string;
  username: string;
  image: string | null;
  isBlocked: number;
  blocksViewer: number;
  /** Whether the viewer is in their inner circle; none unless they are friends. */
  innerCircle: number | null;
}

export interface Sight {
  viewer: Viewer;
  people: Map<string | null, Acquaintance>;
}

export async function sightOf(store: Store, viewer: Viewer, tables: Table[]): Promise<Sight> {
  const ids = tables.flatMap(({ seats }) => seats.flatMap(({ userId }) => userId ?? []));
  const people = await store.all<Acquaintance>(sql`SELECT id, username, image,
      ${hasBlocked(viewer.id, sql`user.id`)} AS isBlocked, ${hasBlocked(sql`user.id`, viewer.id)} AS blocksViewer,
      (SELECT innerCircle FROM friendship WHERE userId = user.id AND friendId = ${viewer.id}) AS innerCircle
    FROM user WHERE id IN ${anyOf(ids)}`);
  return { viewer, people: new Map(people.map((person) => [person.id, person])) };
}

/** Whether a block stands between the viewer and somebody at a table. */
const isApart = ({ people }: Sight, userId: string | null): boolean => {
  const person = people.get(userId);
  return person?.isBlocked === 1 || person?.blocksViewer === 1;
};

/** Where somebody sits with whom a block stands, people could not join, and would see by whom they are shut out. */
export const isOpenTo = (table: Table, sight: Sight): boolean =>
  seatOf(table, sight.viewer.id) !== undefined || !table.seats.some(({ userId }) => isApart(sight, userId));

/** Its link or code opens a table to anybody else. Who has blocked a player goes on watching their match. */
export async function sightOfTable(store: Store, viewer: Viewer, table: Table): Promise<Sight> {
  const sight = await sightOf(store, viewer, [table]);
  const isShutOut = table.seats.some(({ userId }) => sight.people.get(userId)?.blocksViewer === 1);
  if (!isOpenTo(table, sight) && (isShutOut || table.status === 'lobby')) throw tableIsGone();
  return sight;
}

/** Whether the viewer is among those whom the host asked to watch. */
export function isInAudience({ spectators, hostId }: Table, { people }: Sight): boolean {
  const innerCircle = people.get(hostId)?.innerCircle ?? null;
  return spectators === 'friends' ? innerCircle !== null : spectators !== null && innerCircle === 1;
}

/** All of them, whether they are watching or not. */
export async function audienceOf(store: Store, { spectators, hostId }: Table): Promise<string[]> {
  if (!spectators) return [];
  const friends = await store.all<{ id: string }>(sql`SELECT friendId AS id FROM friendship
    WHERE userId = ${hostId} AND (innerCircle OR ${spectators === 'friends'})`);
  return friends.map(({ id }) => id);
}

function seatView(table: Table, sitter: Sitter, { people }: Sight): ArcadeSeat {
  const { seatIndex, userId, name } = sitter;
  const person = people.get(userId);
  return {
    seatIndex,
    userId,
    name,
    username: person?.username,
    avatarUrl: person?.image ?? null,
    isBot: userId === null,
    isHost: userId === table.hostId,
    teamIndex: table.teamMode ? teamIndexOf(seatIndex) : null,
    blockedByMe: person?.isBlocked === 1,
    // What a town may know of it is told by its rules.
    hasLeft: !isOnlineOnly(table.game) && sitter.hasLeft,
  };
}

export function roomFor(table: Table, sight: Sight, origin: string): ArcadeRoom {
  const { id, status } = table;
  const now = clock.now();
  const me = seatOf(table, sight.viewer.id);
  const mySeat = me?.seatIndex ?? null;
  const inLobby = status === 'lobby';
  const view = viewOf(table, mySeat, now);
  return {
    ...view,
    ...openFields(table, now),
    version: versionFor(table, me),
    openVersion: table.version,
    seats: playersOf(table).map((sitter) => seatView(table, sitter, sight)),
    canJoin: inLobby && !me && openPlaces(table).length > 0,
    canStart: inLobby && table.hostId === sight.viewer.id,
    canDelete: me !== undefined && mayLeave(table, me),
    allowSpectators: me ? table.spectators !== null : isInAudience(table, sight),
    shareUrl: `${origin}/arcade/room/${id}`,
    serverNowMs: now,
    mySeat,
    voice: voiceOf(table, sight.viewer.id),
    isMyTurn: view.isMyTurn && status === 'playing' && !me?.hasLeft,
  };
}
