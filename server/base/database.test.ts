/*
 * Runs the local database on real files, with a second connection or process beside it where locks
 * and durability matter. Each test gets a new temporary folder, an open store and a table `word`,
 * and the cleanup closes that store before it removes the folder. So a test that closes the store
 * opens it again before it ends. Faults come from spies on `fdatasync` and `exec` or from a page
 * limit, and have to be undone within the test.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import fs, { copyFileSync, mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'libsql';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openDatabase } from './database';
import { databaseIn, forgetData } from './folder';
import { sql } from './sql';
import { Store } from './store';
import { createTables } from './tables';

let folder: string;
let store: Store;
/**
 * Assigns only once the folder is locked and opened: where `openDatabase` throws, `store` stays
 * the one from before.
 */
const open = () => {
  store = new Store(openDatabase(folder));
};

beforeEach(async () => {
  folder = mkdtempSync(path.join(tmpdir(), 'zemb-'));
  open();
  await createTables(store, 'CREATE TABLE word (text TEXT)');
});
afterEach(async () => {
  await store.close();
  rmSync(folder, { recursive: true });
});

const write = (text: string) => store.run(sql`INSERT INTO word VALUES (${text})`);
/**
 * Reads by a connection of its own, so it finds only what is committed. The words come sorted,
 * whatever order they were written in.
 */
const wordsIn = (file: string) => {
  const other = new Sqlite(file);
  const rows = other.prepare('SELECT text FROM word ORDER BY text').all([]) as { text: string }[];
  other.close();
  return rows.map(({ text }) => text).join(' ');
};

test('while another program writes, writers wait, readers do not, and all is kept', async () => {
  const other = new Sqlite(databaseIn(folder));
  // IMMEDIATE takes the write lock at once, so the three writers below are refused it and try
  // again every 20 ms.
  other.exec("BEGIN IMMEDIATE; INSERT INTO word VALUES ('theirs')");
  const writing = [
    write('alone'),
    store.transaction(() => write('together')),
    store.get(sql`INSERT INTO word VALUES ('returned') RETURNING text`),
  ];
  // Has to be answered before the COMMIT below, which shows that reading does not wait. The other
  // program's row is not committed yet, so the list is empty.
  expect(await store.all(sql`SELECT * FROM word`)).toEqual([]);
  other.exec('COMMIT');
  other.close();
  await Promise.all(writing);
  await write('later');
  expect(wordsIn(databaseIn(folder))).toBe('alone later returned theirs together');
});

test('whoever is told that something is written finds it again after a power cut', async () => {
  const held = async () =>
    (await store.get<{ count: number }>(sql`SELECT count(*) AS count FROM word`))!.count;
  let [onDisk, times] = [0, 0];
  // Counts the rows as a sync begins, but lets them pass as being on disk only 5 ms later. A row
  // committed in between must wait for the next sync.
  const sync = vi.spyOn(fs, 'fdatasync').mockImplementation(async (_file, done) => {
    times++;
    const count = await held();
    await new Promise((ready) => setTimeout(ready, 5));
    onDisk = count;
    done(null);
  });
  // Carries the spy over to modules that import `fdatasync` by name; without it `database.ts`
  // would go on calling the real one.
  syncBuiltinESMExports();
  let told = 0;
  const writing = Array.from({ length: 40 }, async (_, index) => {
    await new Promise((ready) => setTimeout(ready, index));
    await write(`word ${index}`);
    // The third writer to be told, for example, needs at least three rows on disk by then.
    expect(onDisk).toBeGreaterThanOrEqual(++told);
  });
  await Promise.all(writing);
  // Those who write at the same time wait together.
  expect(times).toBeLessThan(40);
  sync.mockRestore();
  syncBuiltinESMExports();
});

test('once it is closed, the file holds everything by itself', async () => {
  await write('kept');
  await store.close();
  // Only the main file is copied, without the log beside it, so a row still standing in the log
  // would be missing here.
  const copy = path.join(folder, 'copy.db');
  copyFileSync(databaseIn(folder), copy);
  expect(wordsIn(copy)).toBe('kept');
  open();
});

test('a log that a full disk cannot take in stays, and the folder is free again', async () => {
  await write('kept');
  const exec = Sqlite.prototype.exec;
  const full = vi.spyOn(Sqlite.prototype, 'exec').mockImplementation(function (this: Sqlite.Database, text) {
    // Only the emptying of the log fails. Other statements reach the real `exec`, or closing and
    // opening could not work.
    if (text.includes('wal_checkpoint')) throw new Error('database or disk is full');
    return exec.call(this, text);
  });
  const told = vi.spyOn(console, 'error').mockImplementation(() => {});
  await store.close();
  expect(told).toHaveBeenCalledOnce();
  full.mockRestore();
  told.mockRestore();
  open();
  expect(wordsIn(databaseIn(folder))).toBe('kept');
});

test('a folder has one server, until its process ends', async () => {
  expect(() => openDatabase(folder)).toThrow('A server is running');
  await store.close();
  const lock = path.join(folder, 'zemb.db-lock');
  // The empty line is printed once the lock is held, and the timer keeps the process alive.
  // Waiting for that output rules out opening too early.
  const hold = `new (require('libsql'))(${JSON.stringify(lock)}).exec('BEGIN EXCLUSIVE'); console.log(''); setInterval(() => {}, 9999)`;
  const other = spawn(process.execPath, ['-e', hold], { stdio: ['ignore', 'pipe', 'inherit'] });
  await once(other.stdout, 'data');
  expect(open).toThrow('A server is running');
  // SIGKILL leaves the process no chance to tidy up, so the system itself has to give up the lock.
  other.kill('SIGKILL');
  await once(other, 'exit');
  open();
});

test('a full disk is no reason to forget the data', async () => {
  await write('kept');
  const [{ page_count: pages }] = await store.all<{ page_count: number }>(sql`PRAGMA page_count`);
  const most = (count: number) =>
    store.transaction(() => store.all({ text: `PRAGMA max_page_count = ${count}`, args: [] } as never));
  // With the limit at the present size the file cannot grow by a single page, so new tables do not
  // fit.
  await most(pages);
  const newer = 'CREATE TABLE word (text TEXT, length INTEGER); CREATE TABLE other (text TEXT)';
  const failure = await createTables(store, newer).catch((error: Error) => error.message);
  expect(failure).toMatch(/full.*Nothing was changed, and the version that ran with it last still does/);
  expect(failure).not.toContain('--fresh');
  expect(wordsIn(databaseIn(folder))).toBe('kept');
  await most(10_000);
  await createTables(store, newer);
});

test('a new beginning removes what the server made, and nobody’s account unasked', async () => {
  await store.run(sql`CREATE TABLE user (email TEXT)`);
  await store.run(sql`INSERT INTO user VALUES ('layla_n@demo.example'), ('somebody@home.example')`);
  await store.close();
  for (const name of ['uploads', 'releases', 'photos']) mkdirSync(path.join(folder, name));
  for (const name of ['secret', 'notes.txt']) writeFileSync(path.join(folder, name), '');
  const before = readdirSync(folder);
  // The demo's address is not counted, which leaves one account. Without a terminal `forgetData`
  // refuses instead of asking.
  await expect(forgetData(folder)).rejects.toThrow('1 account');
  expect(readdirSync(folder)).toEqual(before);

  open();
  // Now only the demo's account is left, so the count is 0 and nothing is asked.
  await store.run(sql`DELETE FROM user WHERE email = 'somebody@home.example'`);
  await store.close();
  await forgetData(folder);
  expect(readdirSync(folder)).toEqual(['notes.txt', 'photos', 'releases', 'zemb.db-lock']);
  open();
});
