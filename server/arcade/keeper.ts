// Every change of a table goes through here. Each table has one timer, set from its stored `dueAt`, so that
// clocks and bots go on where they were after a restart.
import { isOnlineOnly } from '@/android/arcade/catalogue';
import type { TurnState } from '@/android/arcade/table/game';
import { betweenRounds } from '@/android/arcade/table/room';
import { clock, SECOND } from '../base/clock';
import { type House, perHouse } from '../base/house';
import { sql } from '../base/sql';
import { told } from '../base/trouble';
import { signalNews } from '../notifications/news';
import { beginTurnAnew, cancel, isAbandoned, stepUnasked } from './match';
import { openSide } from './openSide';
import { findTable, nextVersion, type Table, writeTable } from './table';
import { hushLeavers, seatCallers } from './voice/calls';
import { inBooth } from './voice/voiceRooms';

const AFTER_A_FAILURE = 10 * SECOND;

/** A timer that comes later than this has slept with its computer. */
const SLEPT = 10 * SECOND;

const timersOf = perHouse(() => ({ running: false, callOffs: new Map<string, () => void>() }));

/** The running matches as they were last committed: every player asks for theirs every second or two. */
const playedAt = perHouse(() => new Map<string, Readonly<Table>>());

function setTimer(house: House, id: string, dueAt: number | null, hasFailed = false) {
  const { running, callOffs } = timersOf(house);
  callOffs.get(id)?.();
  callOffs.delete(id);
  if (!running || dueAt === null) return;
  const pause = hasFailed ? AFTER_A_FAILURE : dueAt - clock.now();
  const expectedAt = clock.real() + Math.max(0, pause);
  // Nobody could move in a sleep, or on a full disk.
  const wasAway = () => hasFailed || clock.real() - expectedAt > SLEPT;
  const work = () =>
    doWhatIsDue(house, id, dueAt, wasAway()).catch((error) => {
      setTimer(house, id, dueAt, true);
      throw error;
    });
  callOffs.set(id, clock.after(pause, work));
}

const seatedAt = ({ seats }: Table) => seats.flatMap(({ userId }) => userId ?? []);

/** Lists of tables are drawn anew when one opens, fills, starts or ends. */
async function tellOfTable(house: House, table: Table) {
  const { hostId, isPrivate } = table;
  const friends = await house.store.all<{ id: string }>(
    sql`SELECT friendId AS id FROM friendship WHERE userId = ${hostId} AND ${!isPrivate}`,
  );
  signalNews(house, 'tables', [...new Set([...friends.map(({ id }) => id), ...seatedAt(table)])]);
}

/** Whose turn it is, which the players' own lists say; the phase, where nobody or everybody is on turn. */
const turnAt = ({ game, match }: Readonly<Table>) =>
  isOnlineOnly(game) || betweenRounds(match?.phase) ? match?.phase : (match as TurnState).turnSeat;

/** `isNoticed`: something has changed that everybody may know. */
export async function keepTable(house: House, table: Table, isNoticed = true): Promise<void> {
  await writeTable(house.store, table);
  house.store.afterCommit(async () => {
    setTimer(house, table.id, table.dueAt);
    seatCallers(house, table);
    const before = playedAt(house).get(table.id);
    if (table.status === 'playing') playedAt(house).set(table.id, table);
    else playedAt(house).delete(table.id);
    if (!isNoticed) return;
    if (!before || table.status !== 'playing') await tellOfTable(house, table);
    else if (turnAt(before) !== turnAt(table)) signalNews(house, 'tables', seatedAt(table));
  });
}

async function changeAndKeep(house: House, table: Table, change: (table: Table) => unknown): Promise<void> {
  const now = clock.now();
  const before = openSide(table, now);
  const booth = inBooth(table);
  await change(table);
  hushLeavers(house, table, booth);
  const isNoticed = table.movesFrom > table.version || openSide(table, now) !== before;
  if (isNoticed) {
    table.version = nextVersion(table);
    for (const sitter of table.seats) sitter.unnoticed = 0;
  }
  await keepTable(house, table, isNoticed);
}

/** For looking only: whoever changes a table gets a copy of their own from `changeTable`. */
export const lookAtTable = async (house: House, key: string): Promise<Readonly<Table>> =>
  playedAt(house).get(key) ?? findTable(house.store, key);

/** Reads a table, lets `change` work on it with nobody in between, and keeps it. */
export function changeTable(house: House, key: string, change: (table: Table) => unknown): Promise<Table> {
  return house.store.transaction(async () => {
    const table = await findTable(house.store, key);
    await changeAndKeep(house, table, change);
    return table;
  });
}

function doWhatIsDue(house: House, id: string, dueAt: number, wasAway: boolean): Promise<void> {
  const { store } = house;
  // The clock may have been put back since this was set.
  const now = Math.max(clock.now(), dueAt);
  return store.transaction(async () => {
    const table = await findTable(store, id);
    // A move may have come in while this waited its turn.
    if (table.dueAt === null || table.dueAt > now) return;
    if (table.status !== 'playing') {
      await store.run(sql`DELETE FROM arcadeTable WHERE id = ${id}`);
      return store.afterCommit(() => {
        setTimer(house, id, null);
        return tellOfTable(house, table);
      });
    }
    await changeAndKeep(house, table, () => {
      if (wasAway) return beginTurnAnew(store, table);
      return isAbandoned(table) ? cancel(store, table) : stepUnasked(store, table);
    });
  });
}

export async function startTimers(house: House): Promise<() => void> {
  const timers = timersOf(house);
  timers.running = true;
  const waiting = await house.store.all<Pick<Table, 'id' | 'dueAt' | 'status'>>(
    sql`SELECT id, dueAt, status FROM arcadeTable`,
  );
  for (const { id, dueAt, status } of waiting) {
    // Nobody could move while the server was away.
    if (status === 'playing' && dueAt !== null)
      await changeTable(house, id, (table) => beginTurnAnew(house.store, table)).catch((error) => {
        // A full disk, or one match in trouble, keeps nobody out of all else.
        console.error(`Table ${id}:`, told(error));
        setTimer(house, id, dueAt, true);
      });
    else setTimer(house, id, dueAt);
  }
  return () => {
    timers.running = false;
    playedAt(house).clear();
    for (const id of [...timers.callOffs.keys()]) setTimer(house, id, null);
  };
}
