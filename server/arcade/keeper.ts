// Every change of a table goes through here. Each table has one timer, set from its stored `dueAt`, so that
// clocks and bots go on where they were after a restart.
import { isOnlineOnly } from '@/android/arcade/catalogue';
import type { TurnState } from '@/android/arcade/table/game';
import { betweenRounds } from '@/android/arcade/table/room';
import { clock, SECOND } from '../base/clock';
import { type House, perHouse } from '../base/house';
import { sql } from '../base/sql';
import { signalNews } from '../notifications/news';
import { cancel, isAbandoned, stepUnasked } from './match';
import { findTable, type Table, writeTable } from './table';
import { seatCallers } from './voice/calls';

const AFTER_A_FAILURE = 10 * SECOND;

const timersOf = perHouse(() => ({ running: false, callOffs: new Map<string, () => void>() }));

/** The running matches as they were last committed: every player asks for theirs every second or two. */
const playedAt = perHouse(() => new Map<string, Readonly<Table>>());

function setTimer(house: House, id: string, dueAt: number | null, pause = (dueAt ?? 0) - clock.now()) {
  const { running, callOffs } = timersOf(house);
  callOffs.get(id)?.();
  callOffs.delete(id);
  if (!running || dueAt === null) return;
  const work = () =>
    doWhatIsDue(house, id, dueAt).catch((error) => {
      setTimer(house, id, dueAt, AFTER_A_FAILURE);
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

export async function keepTable(house: House, table: Table): Promise<void> {
  await writeTable(house.store, table);
  house.store.afterCommit(async () => {
    setTimer(house, table.id, table.dueAt);
    seatCallers(house, table);
    const before = playedAt(house).get(table.id);
    if (table.status === 'playing') playedAt(house).set(table.id, table);
    else playedAt(house).delete(table.id);
    if (!before || table.status !== 'playing') await tellOfTable(house, table);
    else if (turnAt(before) !== turnAt(table)) signalNews(house, 'tables', seatedAt(table));
  });
}

/** For looking only: whoever changes a table gets a copy of their own from `changeTable`. */
export const lookAtTable = async (house: House, key: string): Promise<Readonly<Table>> =>
  playedAt(house).get(key) ?? findTable(house.store, key);

/** Reads a table, lets `change` work on it with nobody in between, and keeps it under a higher version. */
export function changeTable(house: House, key: string, change: (table: Table) => unknown): Promise<Table> {
  return house.store.transaction(async () => {
    const table = await findTable(house.store, key);
    const { version } = table;
    await change(table);
    table.version = Math.max(table.version, version + 1);
    await keepTable(house, table);
    return table;
  });
}

function doWhatIsDue(house: House, id: string, dueAt: number): Promise<void> {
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
    await (isAbandoned(table) ? cancel(store, table) : stepUnasked(store, table));
    await keepTable(house, table);
  });
}

export async function startTimers(house: House): Promise<() => void> {
  const timers = timersOf(house);
  timers.running = true;
  const waiting = await house.store.all<Pick<Table, 'id' | 'dueAt'>>(sql`SELECT id, dueAt FROM arcadeTable`);
  for (const { id, dueAt } of waiting) setTimer(house, id, dueAt);
  return () => {
    timers.running = false;
    playedAt(house).clear();
    for (const id of [...timers.callOffs.keys()]) setTimer(house, id, null);
  };
}
