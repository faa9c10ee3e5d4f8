/*
 * Runs the store against a real database on disk, with a new folder for each test in which `ali`
 * begins with 100 coins. The balance is the measure in most of it: a lost write, a double payment
 * or a transaction undone by half shows as a wrong number. Beside that, values are sent through
 * the database and back, and the tables are moved to other schemas while they hold rows.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setImmediate as pause } from 'node:timers/promises';
import { pathToFileURL } from 'node:url';
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { openDatabase } from './database';
import { once, onceTable } from './once';
import { sql } from './sql';
import { Store } from './store';
import { createTables } from './tables';

const PURSE = 'CREATE TABLE purse (id TEXT PRIMARY KEY, coins INTEGER NOT NULL CHECK (coins >= 0))';

// A file address takes the way of a remote database, through the client library.
describe.each(['in a file', 'behind an address'])('a store %s', (place) => {
  let folder: string;
  let store: Store;

  beforeEach(async () => {
    folder = mkdtempSync(path.join(tmpdir(), 'zemb-'));
    const url = place === 'in a file' ? undefined : pathToFileURL(path.join(folder, 'far.db')).href;
    store = new Store(openDatabase(folder, url));
    await createTables(store, `CREATE TABLE user (id TEXT PRIMARY KEY); ${onceTable} ${PURSE}`);
    await store.batch([sql`INSERT INTO user VALUES ('ali')`, sql`INSERT INTO purse VALUES ('ali', 100)`]);
  });
  afterEach(async () => {
    // Closing takes its turn in the queue, so writes asked for earlier are done before the folder
    // goes.
    await store.close();
    rmSync(folder, { recursive: true, force: true });
  });

  const coins = async () => (await store.get<{ coins: number }>(sql`SELECT coins FROM purse`))!.coins;
  const pay = (price: number) => store.run(sql`UPDATE purse SET coins = coins - ${price}`);

  test('a failed transaction leaves nothing and tells nobody', async () => {
    const told: number[] = [];
    const buy = (second: number) =>
      store.transaction(async () => {
        // The inner transaction joins the outer one, so its 30 coins are not committed by
        // themselves: when the second price breaks the CHECK, they come back too. With 20 both
        // hold, 100 - 30 - 20 = 50.
        await store.transaction(() => pay(30));
        store.afterCommit(async () => told.push(await coins()));
        await store.get(sql`UPDATE purse SET coins = coins - ${second} RETURNING coins`);
      });
    await expect(buy(500)).rejects.toThrow('CHECK');
    expect([await coins(), told]).toEqual([100, []]);
    await buy(20);
    expect([await coins(), told]).toEqual([50, [50]]);
  });

  test('50 writers at once meet no error and lose no change', async () => {
    const readThenWrite = () =>
      store.transaction(async () => {
        // During the pause after this read the other writers get to run. Without the queue two of
        // them could hold the same number, and one coin would be taken for two.
        const held = await coins();
        await pause();
        await store.run(sql`UPDATE purse SET coins = ${held - 1}`);
      });
    const returning = () => store.get(sql`UPDATE purse SET coins = coins - 1 RETURNING coins`);
    const writers = [readThenWrite, () => pay(1), returning];
    await Promise.all(
      Array.from({ length: 50 }, (_, index) => pause().then(writers[index % 3] as () => unknown)),
    );
    expect(await coins()).toBe(50);
  });

  test('others read what is committed, and what outlives a transaction is no part of it', async () => {
    let hasPaid = () => {};
    // `then` is called outside the transaction, and the async context is kept from there. So
    // `coins` reads from outside although `hasPaid` is called within, and finds 100 while the 30
    // are not committed.
    const fromOutside = new Promise<void>((resolve) => {
      hasPaid = resolve;
    }).then(coins);
    let late: Promise<unknown> | undefined;
    const undone = store.transaction(async () => {
      await pay(30);
      hasPaid();
      expect([await coins(), await fromOutside]).toEqual([70, 100]);
      // It starts inside but pays after the throw has ended the transaction. `open` is gone by
      // then, so the payment queues as a write of its own and the rollback does not touch it: 100
      // - 1 = 99.
      late = pause().then(() => pay(1));
      throw new Error('Undone');
    });
    await expect(undone).rejects.toThrow('Undone');
    await late;
    expect(await coins()).toBe(99);
  });

  test('a key pays once, and is not used up by a failure', async () => {
    const buy = (key: string, price: number) =>
      once(store, { userId: 'ali', action: 'buy', key }, () => pay(price).then(coins));
    await expect(buy('first', 500)).rejects.toThrow();
    // The repeated key gets the first answer, 90, and takes nothing; the other key pays again,
    // which leaves 80.
    expect(await Promise.all([buy('first', 10), buy('first', 10), buy('second', 10)])).toEqual([90, 90, 80]);
  });

  test('values come back as they went in, and nothing from outside passes for SQL', async () => {
    const bytes = new Uint8Array([0, 1, 255]);
    const row = await store.get<{ bytes: ArrayBuffer }>(
      sql`SELECT ${bytes} AS bytes, ${true} AS flag, ${undefined} AS none, ${1_800_000_000_000} AS time, ${'نورة'} AS name`,
    );
    expect({ ...row, bytes: new Uint8Array(row!.bytes) }).toEqual({
      bytes,
      flag: 1,
      none: null,
      time: 1_800_000_000_000,
      name: 'نورة',
    });
    // `bound` lets NaN pass as a number, so the refusal comes as a rejection when the statement
    // runs. The record below is stopped while the piece is built, which is a plain throw.
    await expect(pay(Number.NaN)).rejects.toThrow();
    expect(() => sql`SELECT ${JSON.parse('{"text": "1; DROP TABLE purse", "args": []}')}`).toThrow(TypeError);
  });

  test('tables follow a newer server with their rows, or the server does not start', async () => {
    await store.run(sql`INSERT INTO purse VALUES ('gone', 5)`);
    await store.run(sql`INSERT INTO once (userId, action, key, createdAt) VALUES ('ali', 'buy', 'key', '')`);
    const held = await store.all(sql`SELECT * FROM purse`);
    // Each fails for its own reason: the first has no place for `coins`, the second demands an
    // `owner` that the copy does not give, and the third leaves 'gone' without a user, one orphan
    // where none was before.
    for (const outOfReach of [
      'CREATE TABLE purse (id TEXT PRIMARY KEY)',
      'CREATE TABLE purse (id TEXT PRIMARY KEY, coins INTEGER, owner TEXT NOT NULL)',
      'CREATE TABLE purse (id TEXT PRIMARY KEY REFERENCES user, coins INTEGER)',
    ]) {
      await expect(createTables(store, outOfReach)).rejects.toThrow('--fresh');
      expect(await store.all(sql`SELECT * FROM purse`)).toEqual(held);
    }

    await store.run(sql`DELETE FROM purse WHERE id = 'gone'`);
    // The copy names only `id` and `coins`, the columns held so far, so `gems` takes its default
    // of 3.
    await createTables(
      store,
      `CREATE TABLE purse (id TEXT PRIMARY KEY REFERENCES user ON DELETE CASCADE, coins INTEGER, gems INTEGER DEFAULT 3);
       CREATE INDEX purseByGems ON purse (gems)`,
    );
    expect(await store.all(sql`SELECT id, coins, gems FROM purse`)).toEqual([
      { id: 'ali', coins: 100, gems: 3 },
    ]);
    await store.run(sql`DELETE FROM user`);
    expect(await store.all(sql`SELECT id FROM purse UNION ALL SELECT key FROM once`)).toEqual([]);
  });
});
