// A table as the server keeps it: one record, which holds the whole match and is never sent as it is.
import type { ArcadeGame } from '@/android/arcade/catalogue';
import type { Seat } from '@/android/arcade/seats';
import type { Deal } from '@/android/arcade/table/game';
import type { NewRoomRequest, RoomStatus, TableState, VoiceMode } from '@/android/arcade/table/room';
import { clock, DAY } from '../base/clock';
import { notFound } from '../base/refusal';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Outcome } from './games/game';

/** The columns repeat what queries ask of the record. A `tableGuest` has the table in the own list. */
export const tables = `
  CREATE TABLE arcadeTable (
    id TEXT PRIMARY KEY,
    code TEXT NOT NULL UNIQUE,
    hostId TEXT REFERENCES user ON DELETE SET NULL,
    status TEXT NOT NULL,
    offeredTo TEXT,
    dueAt INTEGER,
    record TEXT NOT NULL
  );
  CREATE INDEX tablesOfHost ON arcadeTable (hostId);
  CREATE TABLE tableGuest (
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    tableId TEXT NOT NULL REFERENCES arcadeTable ON DELETE CASCADE,
    PRIMARY KEY (userId, tableId)
  ) WITHOUT ROWID;
  CREATE INDEX guestsOfTable ON tableGuest (tableId);
`;

export interface Sitter {
  seatIndex: Seat;
  /** None for a bot. */
  userId: string | null;
  name: string;
  /** Has made a move of their own in this match. */
  hasMoved?: boolean;
  /** There was a moment at which they could. */
  couldMove?: boolean;
  /** Gave up the match. */
  hasLeft?: boolean;
  /** Has looked at the table since its match ended. */
  sawEnd?: boolean;
  /** What they have done since everybody last noticed something. */
  unnoticed?: number;
  voiceMode?: VoiceMode;
}

export type Audience = NewRoomRequest['spectatorAudience'];

export interface Table {
  id: string;
  code: string;
  game: ArcadeGame;
  hostId: string;
  status: RoomStatus;
  /** Rises by `NOTICED` with whatever everybody may know. */
  version: number;
  /** A move that was decided on an earlier version is refused. */
  movesFrom: number;
  /** Rises with every step of the match, the secret ones too. It never leaves the server. */
  steps: number;
  places: Seat[];
  /** By rising seat, the Storyteller first. */
  seats: Sitter[];
  teamMode: boolean;
  rules: string;
  isPrivate: boolean;
  /** Those of the host's people who may watch. */
  spectators: Audience | null;
  entryFee: number;
  turnMs: number;
  postId?: string;
  /** Those whom a moderator has muted in the table's voice. */
  mutedIds?: string[];
  /** Those who came out of the Storyteller's booth, and have not switched their microphones on since. */
  hushedIds?: string[];
  match?: TableState;
  outcome?: Outcome;
  startedAt?: number;
  finishedAt?: number;
  /** When a person last did something here. */
  touchedAt: number;
  /** The keys of the last deeds. */
  deeds?: string[];
  /** When the bot that is to move will. */
  botAt?: number;
  /** When the server has something to do here by itself. None while the match waits for its first viewer. */
  dueAt: number | null;
  /** For tests and the demo: the same chance every time. */
  seed?: number;
  /** For tests: bots move before the answer leaves. */
  botsHurry?: boolean;
}

/** A table at which nothing happens is forgotten after this time. */
export const KEPT_FOR = 7 * DAY;

export const seatOf = (table: Table, userId: string): Sitter | undefined =>
  table.seats.find((seat) => seat.userId === userId);

const NOTICED = 1000;

/** What overtakes somebody's move is always seen by all. */
export const nextVersion = ({ version }: Table): number => version + NOTICED;

/** Between two versions that all see, everybody's own doings count for themselves alone. */
export const versionFor = ({ version }: Table, me: Sitter | undefined): number =>
  version + Math.min(me?.unnoticed ?? 0, NOTICED - 1);

/** The Storyteller sits at the table without playing. */
export const playersOf = (table: Table): Sitter[] => table.seats.filter(({ seatIndex }) => seatIndex >= 0);

export const storytellerOf = (table: Table): Sitter | undefined =>
  table.seats.find(({ seatIndex }) => seatIndex < 0);

export const peopleOf = (table: Table) =>
  playersOf(table).filter((seat): seat is Sitter & { userId: string } => seat.userId !== null);

export const openPlaces = (table: Table): Seat[] =>
  table.places.filter((place) => !table.seats.some(({ seatIndex }) => seatIndex === place));

export const dealOf = ({ seats, teamMode, rules }: Table): Deal => ({
  seats: seats.map(({ seatIndex }) => seatIndex),
  teams: teamMode,
  rules,
});

export const tableIsGone = () => notFound('This table is closed, or its code is not right.');

/** By its id or by its code. Once its post is deleted, it can be posted again. */
export async function findTable(store: Store, key: string): Promise<Table> {
  // Many paste the whole message that brought them the code, whose six letters end it: but for a full stop, or a mark that
  // nobody sees.
  const code = key
    .replace(/[^A-Z]/gi, '')
    .slice(-6)
    .toUpperCase();
  const row = await store.get<{ record: string; isPosted: number }>(sql`SELECT record, EXISTS
      (SELECT 1 FROM post WHERE post.id = record ->> 'postId' AND deletedAt IS NULL) AS isPosted
    FROM arcadeTable WHERE id = ${key} OR code = ${code}`);
  if (!row) throw tableIsGone();
  const { postId, ...table }: Table = JSON.parse(row.record);
  return row.isPosted ? { ...table, postId } : table;
}

/** Who finds the table in their list without sitting at it. */
function offeredTo({ status, isPrivate, spectators }: Table): Audience | null {
  if (status === 'lobby') return isPrivate ? null : 'friends';
  return status === 'playing' ? spectators : null;
}

export async function writeTable(store: Store, table: Table): Promise<void> {
  if (table.status !== 'playing') table.dueAt = clock.now() + KEPT_FOR;
  const { id, code, hostId, status, dueAt } = table;
  await store.run(sql`INSERT INTO arcadeTable (id, code, hostId, status, offeredTo, dueAt, record)
    VALUES (${id}, ${code}, (SELECT id FROM user WHERE id = ${hostId}), ${status}, ${offeredTo(table)}, ${dueAt},
      ${JSON.stringify(table)})
    ON CONFLICT (id) DO UPDATE
    SET (status, offeredTo, dueAt, record) = (excluded.status, excluded.offeredTo, excluded.dueAt, excluded.record)`);
}
