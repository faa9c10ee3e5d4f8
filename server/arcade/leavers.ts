// Whose account is deleted or closed gets up from every table, also where another program has done it.
import { clock, SECOND } from '../base/clock';
import type { House } from '../base/house';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import { changeTable } from './keeper';
import { closesOnLeaving } from './lobby';
import { cancel, play } from './match';
import { seatOf, type Table } from './table';

/**
 * Triggers write the list inside the database, so it does not matter which program made the
 * change. An account is noted when it becomes restricted, not at later updates while it stays so.
 */
export const tables = `
  CREATE TABLE leaver (userId TEXT NOT NULL);
  CREATE TRIGGER leavesTables AFTER DELETE ON user
    BEGIN INSERT INTO leaver (userId) VALUES (old.id); END;
  CREATE TRIGGER closedOut AFTER UPDATE OF restricted ON user WHEN new.restricted AND NOT old.restricted
    BEGIN INSERT INTO leaver (userId) VALUES (new.id); END;
`;

/**
 * The name goes first, so it is gone however the table ends. Someone who has already left a
 * running match does not forfeit twice.
 */
async function getUp(store: Store, table: Table, userId: string): Promise<void> {
  const sitter = seatOf(table, userId);
  if (!sitter) return;
  // As the app calls a seat without a name.
  sitter.name = `#${sitter.seatIndex + 1}`;
  if (closesOnLeaving(table, sitter)) return cancel(store, table);
  if (table.status === 'lobby') table.seats = table.seats.filter((other) => other !== sitter);
  if (table.status === 'playing' && !sitter.hasLeft) await play(store, table, sitter, { action: 'forfeit' });
}

async function seeThemOff(house: House): Promise<void> {
  const { store } = house;
  for (const { userId } of await store.all<{ userId: string }>(sql`SELECT userId FROM leaver`)) {
    // This finds the id anywhere in the record, so a table may turn up where the person has no
    // seat; getUp then does nothing.
    const held = await store.all<{ id: string }>(
      sql`SELECT id FROM arcadeTable WHERE instr(record, ${userId})`,
    );
    for (const { id } of held) await changeTable(house, id, (table) => getUp(store, table, userId));
    // Crossed off last: if a table fails, the row stays and the next round tries again.
    await store.run(sql`DELETE FROM leaver WHERE userId = ${userId}`);
  }
}

export const watchLeavers = (house: House) => clock.every(10 * SECOND, () => seeThemOff(house));
