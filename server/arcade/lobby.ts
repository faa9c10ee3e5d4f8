// Before the deal: opening a table, taking and changing seats, bots, and getting up again.

import { randomInt } from 'node:crypto';
import { z } from 'zod';
import { ARCADE_GAMES, fewestPlayers, GAME_RULES, isOnlineOnly, takesBots } from '@/android/arcade/catalogue';
import type { Seat } from '@/android/arcade/seats';
import { STORYTELLER_SEAT } from '@/android/arcade/social/waterTower';
import { ENTRY_FEES, type NewRoomRequest, type SeatAction, TURN_SECONDS } from '@/android/arcade/table/room';
import { TABLE_FACTS } from '@/android/arcade/tableGames';
import { english } from '@/design/sentence';
import { clock, SECOND } from '../base/clock';
import type { House } from '../base/house';
import { Refusal } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import { newId, type Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { featuresOf } from '../settings/settings';
import { checkCircle } from '../timeline/audiences';
import { GAMES } from './games';
import { announceTable } from './invitation';
import { keepTable } from './keeper';
import { cancel, isOutOfMatch, startMatch } from './match';
import { requireFee } from './stakes';
import { openPlaces, peopleOf, playersOf, type Sitter, seatOf, type Table } from './table';
import { walletOf } from './wallet';

export const STORYTELLER_SWITCH = 'watertower_storyteller';

/**
 * Tables in the lobby and in play both count: with eleven a host may open one more, with twelve
 * they are refused.
 */
const OPEN_TABLES_OF_A_HOST = 12;
/** Without the two that are taken for digits. */
const CODE_LETTERS = 'ABCDEFGHJKLMNPQRSTUVWXYZ';

/**
 * The defaults fill in what the app leaves out, so openTable gets a value for each field except
 * fillBots and mode.
 */
export const newRoom = schemaOf<NewRoomRequest>()(
  z.object({
    game: z.enum(ARCADE_GAMES),
    maxPlayers: z.int().min(2).max(4).default(4),
    teamMode: z.boolean().default(false),
    // Chosen at the start.
    fillBots: z.boolean().optional(),
    isPrivate: z.boolean().default(false),
    mode: z.string().max(40).optional(),
    allowSpectators: z.boolean().default(false),
    spectatorAudience: z.enum(['friends', 'inner_circle']).default('friends'),
    entryFee: z.literal(ENTRY_FEES).default(0),
    turnTimeSec: z.literal(TURN_SECONDS).default(30),
  }),
);

async function freeCode(store: Store): Promise<string> {
  // Six letters out of 24 make about 191 million codes. If one is already in the table the
  // function calls itself for another. It runs in the transaction of openTable, so nobody takes
  // the code before the row is written.
  const code = Array.from({ length: 6 }, () => CODE_LETTERS[randomInt(CODE_LETTERS.length)]).join('');
  return (await store.get(sql`SELECT 1 FROM arcadeTable WHERE code = ${code}`)) ? freeCode(store) : code;
}

function rulesOf(game: Table['game'], mode: string | undefined): string {
  // A game without a list of rules offers only the empty string, so any named mode is refused
  // there. No mode, or an empty one, means the first on offer.
  const offered = GAME_RULES[game]?.map(([value]) => value) ?? [''];
  if (mode && !offered.includes(mode)) throw new Refusal(400, 'This game has no such rules.');
  return mode || offered[0];
}

function seatAt(table: Table, sitter: Sitter) {
  // The sitter is taken out before being put in, so the same function seats a newcomer and moves
  // somebody already seated without listing them twice.
  table.seats = [...table.seats.filter((other) => other !== sitter), sitter];
  table.seats.sort((one, other) => one.seatIndex - other.seatIndex);
}

/** Two friends may have one name, and a town votes by names. */
function nameAt({ seats }: Table, { displayName, name, username }: Viewer): string {
  // An empty displayName falls back to name. If a sitter already shows the same, the newcomer
  // appears under their username.
  const shown = displayName || name;
  return seats.some((other) => other.name === shown) ? username : shown;
}

async function seatPerson(store: Store, table: Table, person: Viewer, seatIndex: Seat) {
  // The fee is asked for before anything changes, so a refusal leaves the seats as they were. The
  // Storyteller's seat is free.
  if (seatIndex !== STORYTELLER_SEAT) await requireFee(store, person.id, table.entryFee);
  seatAt(table, { seatIndex, userId: person.id, name: nameAt(table, person) });
  await store.run(sql`INSERT OR IGNORE INTO tableGuest (userId, tableId) VALUES (${person.id}, ${table.id})`);
}

function seatBot(table: Table, seatIndex: Seat) {
  let number = 1;
  // Takes the lowest free number: with Bot 1 and Bot 3 seated, the next is Bot 2. A null userId is
  // what marks a seat as a bot's.
  while (table.seats.some(({ name }) => name === `Bot ${number}`)) number += 1;
  seatAt(table, { seatIndex, userId: null, name: `Bot ${number}` });
}

export function openTable(house: House, host: Viewer, asked: z.output<typeof newRoom>): Promise<Table> {
  const { store } = house;
  const { game, isPrivate } = asked;
  return store.transaction(async () => {
    const features = await featuresOf(store, host);
    // Only an explicit false closes a game; a game without a switch stays open.
    if (features[`game_${game}`] === false) throw new Refusal(409, 'This game is not available right now.');
    const hosted = await store.all(
      sql`SELECT 1 FROM arcadeTable WHERE hostId = ${host.id} AND status IN ('lobby', 'playing')`,
    );
    if (hosted.length >= OPEN_TABLES_OF_A_HOST)
      throw new Refusal(409, 'Close one of your open tables first.');

    // A private or online-only table gets no spectators, whatever was asked, and the circle is
    // then not checked either.
    const spectators =
      asked.allowSpectators && !isPrivate && !isOnlineOnly(game) ? asked.spectatorAudience : null;
    if (spectators === 'inner_circle') await checkCircle(store, host.id);

    const { teams, storyteller } = TABLE_FACTS[game];
    // The game's own facts outweigh the request: 'always' and 'never' settle it, and only
    // otherwise does teamMode count. Teams ask for four places, even if maxPlayers was 2.
    const teamMode = teams === 'always' || (asked.teamMode && teams !== 'never');
    const table: Table = {
      id: newId(),
      code: await freeCode(store),
      game,
      hostId: host.id,
      status: 'lobby',
      version: 1,
      movesFrom: 1,
      steps: 1,
      places: GAMES[game].places(teamMode ? 4 : asked.maxPlayers),
      seats: [],
      teamMode,
      rules: rulesOf(game, asked.mode),
      isPrivate,
      spectators,
      entryFee: asked.entryFee,
      turnMs: asked.turnTimeSec * SECOND,
      touchedAt: clock.now(),
      dueAt: null,
    };
    // The row must stand before a guest can belong to it.
    await keepTable(house, table);
    // Both the game and the host's switch must allow a Storyteller. Otherwise the host takes the
    // first place as a player and must have the fee.
    const tellsTheStory = storyteller && features[STORYTELLER_SWITCH];
    await seatPerson(store, table, host, tellsTheStory ? STORYTELLER_SEAT : table.places[0]);
    // The first write stored a table without seats; this one stores the host's.
    await keepTable(house, table);
    return table;
  });
}

export function requireLobby({ status }: Table) {
  if (status === 'canceled') throw new Refusal(409, 'This table was closed.');
  if (status !== 'lobby') throw new Refusal(409, 'This match has already started.');
}

function requireHost(table: Table, person: Viewer) {
  if (table.hostId !== person.id) throw new Refusal(403, 'Only the host can do that.');
}

function requireBots({ game }: Table) {
  if (!takesBots(game)) throw new Refusal(409, 'This game is played without bots.');
}

export function requireSeat(table: Table, person: Viewer): Sitter {
  const sitter = seatOf(table, person.id);
  if (!sitter) throw new Refusal(403, 'Join this table first.');
  return sitter;
}

export async function join(store: Store, table: Table, person: Viewer): Promise<void> {
  // Asked before the lobby check, so joining again is no error, even once the match has begun.
  if (seatOf(table, person.id)) return;
  requireLobby(table);
  const [place] = openPlaces(table);
  // Compared with undefined, because a place numbered 0 would count as false.
  if (place === undefined) throw new Refusal(409, 'This table is full.');
  await seatPerson(store, table, person, place);
}

/** A Storyteller who takes a place becomes a player, and leaves the story to the rules. */
export function changeSeat(table: Table, person: Viewer, action: SeatAction, seatIndex: Seat): void {
  const sitter = requireSeat(table, person);
  requireLobby(table);
  // Anybody seated may move themselves. Bots are the host's affair, and only in games that take
  // them.
  if (action !== 'move') {
    requireHost(table, person);
    requireBots(table);
  }
  if (action === 'remove_bot') {
    // The null userId is part of the search, so a person's seat is never emptied this way.
    const bot = table.seats.find((seat) => seat.seatIndex === seatIndex && seat.userId === null);
    if (!bot) throw new Refusal(409, 'No bot sits there.');
    table.seats = table.seats.filter((seat) => seat !== bot);
    return;
  }
  if (!openPlaces(table).includes(seatIndex)) throw new Refusal(409, 'That seat is not free.');
  // The sitter is changed in place and stays the same object, by which seatAt finds and removes
  // the old entry.
  if (action === 'add_bot') seatBot(table, seatIndex);
  else seatAt(table, Object.assign(sitter, { seatIndex }));
}

export function fillWithBots(table: Table): void {
  // The limit counts everybody seated, not only bots: with six places, two people and a limit of
  // four, two bots come and two places stay open.
  const { botsUpTo = table.places.length } = TABLE_FACTS[table.game];
  for (const place of openPlaces(table)) if (table.seats.length < botsUpTo) seatBot(table, place);
}

/** A guest who has spent the fee elsewhere gets up, for nobody else could start the table without them. */
async function seeOffPenniless(store: Store, table: Table): Promise<string | undefined> {
  for (const { userId, name } of peopleOf(table)) {
    const { balance } = await walletOf(store, userId);
    if (balance >= table.entryFee) continue;
    // Only the first one found gets up, and the start ends there; the host has to start again,
    // which looks at the rest. The host's own fee must have been checked before this, since a host
    // who leaves a lobby closes the table.
    await leave(store, table, { id: userId });
    return name;
  }
}

/** Answers the name of a guest who had to get up instead. */
export async function start(store: Store, table: Table, host: Viewer, fillBots: boolean, mode?: string) {
  requireHost(table, host);
  requireLobby(table);
  // A Storyteller pays nothing.
  if (peopleOf(table).some(({ userId }) => userId === host.id))
    await requireFee(store, host.id, table.entryFee);
  const penniless = await seeOffPenniless(store, table);
  // A name as the answer means that the match has not started; undefined means that it has.
  if (penniless !== undefined) return penniless;
  if (fillBots) {
    requireBots(table);
    fillWithBots(table);
  }
  const fewest = fewestPlayers(table);
  // Counted after the bots are seated, so they help to make up the number.
  if (playersOf(table).length < fewest)
    throw new Refusal(409, english('This game needs {count} players.', { count: fewest }));
  // A mode named at the start replaces the one chosen at opening, and either is checked against
  // what the game offers.
  table.rules = rulesOf(table.game, mode || table.rules);
  await startMatch(store, table);
  // Comes after the start because announceTable words the post by the table's status, and does
  // nothing if the table already has a post.
  if (table.spectators) await announceTable(store, table, host, table.spectators);
}

/** A host who plays against other people cannot call the match off: nobody would ever lose a fee. */
export function closesOnLeaving(table: Table, { userId, seatIndex }: Sitter): boolean {
  // A host closes a lobby by leaving it, but not a table that is finished or canceled. In a
  // running match it closes only if the host is the Storyteller or the one person playing: against
  // three bots it does, against one guest it does not.
  if (userId !== table.hostId) return false;
  if (table.status !== 'playing') return table.status === 'lobby';
  return seatIndex === STORYTELLER_SEAT || peopleOf(table).length === 1;
}

/**
 * A running match against people is given up by a move of its own: "Leave table?" may have been asked in its lobby. Who is
 * out of it has nothing left to give up, and keeps their share of a win.
 */
export const mayLeave = (table: Table, sitter: Sitter): boolean =>
  table.status !== 'playing' ||
  sitter.hasLeft === true ||
  isOutOfMatch(table, sitter) ||
  closesOnLeaving(table, sitter);

/** Takes the table off the person's list. Whoever has no seat has left it already, and perhaps heard no answer. */
export async function leave(store: Store, table: Table, person: Pick<Viewer, 'id'>): Promise<void> {
  const sitter = seatOf(table, person.id);
  if (!sitter) return;
  // mayLeave is false only during a match, so requireLobby always refuses here, with the words for
  // a match already started.
  if (!mayLeave(table, sitter)) requireLobby(table);
  await store.run(sql`DELETE FROM tableGuest WHERE userId = ${person.id} AND tableId = ${table.id}`);
  // Outside the lobby the seat stays in the record, and only the guest's row is gone.
  if (closesOnLeaving(table, sitter)) await cancel(store, table);
  else if (table.status === 'lobby') table.seats = table.seats.filter((other) => other !== sitter);
}
