import { closeSync, fdatasync, openSync } from 'node:fs';
import { setTimeout as wait } from 'node:timers/promises';
import { promisify } from 'node:util';
import { createClient, type InValue, type Transaction } from '@libsql/client';
import Sqlite from 'libsql';
import { joined } from '@/core/joined';
import { SECOND } from './clock';
import { databaseIn, lockFolder } from './folder';

export interface Statement {
  text: string;
  args: InValue[];
}

export interface Result {
  rows: unknown[];
  rowsAffected: number;
}

type Execute = (statement: Statement) => Promise<Result>;

export interface OpenTransaction {
  execute: Execute;
  commit(): Promise<unknown>;
  rollback(): Promise<unknown>;
}

/** The database as it is, without order: the store sees to it that only one writes at a time. */
export interface Database {
  /** Sees what is committed, also while a transaction is open. */
  read: Execute;
  write: Execute;
  begin(): Promise<OpenTransaction>;
  /** All or nothing, with foreign keys switched off, so that a table can be replaced. */
  migrate(statements: string[]): Promise<unknown>;
  /** Once what was committed by now outlives a power cut. */
  settled(): Promise<void>;
  close(): void;
}

function remoteDatabase(url: string): Database {
  const client = createClient({ url, authToken: process.env.DATABASE_TOKEN });
  const executeOn =
    (target: Pick<Transaction, 'execute'>): Execute =>
    ({ text, args }) =>
      target.execute({ sql: text, args });
  return {
    read: executeOn(client),
    write: executeOn(client),
    async begin() {
      const open = await client.transaction('write');
      return { execute: executeOn(open), commit: () => open.commit(), rollback: () => open.rollback() };
    },
    migrate: (statements) => client.migrate(statements),
    settled: async () => {},
    close: () => client.close(),
  };
}

const MOST_PREPARED = 1000;

/** Pages held in memory, in kB. The usual 2 MB are less than one list of 200 conversations looks at. */
const CACHE_KB = 32_000;

/** The driver ends the whole process over a value that it does not know. */
function toStored(value: InValue) {
  if (typeof value === 'boolean' || value instanceof Date) return Number(value);
  if (value instanceof ArrayBuffer) return Buffer.from(value);
  if (value === null || value instanceof Uint8Array || Number.isFinite(value)) return value;
  if (typeof value === 'string' || typeof value === 'bigint') return value;
  throw new TypeError(`The database cannot hold ${value}.`);
}

/** Bytes come back as they do from a remote database. */
const fromStored = (value: unknown) => (value instanceof Uint8Array ? new Uint8Array(value).buffer : value);

/** Keeps its statements prepared, which the client library does not: preparing takes longer than most queries. */
class Connection {
  readonly sqlite: Sqlite.Database;
  readonly prepared = new Map<string, (args: unknown[]) => Result>();

  constructor(file: string) {
    this.sqlite = new Sqlite(file, { timeout: 5 * SECOND });
    this.sqlite.exec(`PRAGMA cache_size = -${CACHE_KB}`);
  }

  readonly execute: Execute = async ({ text, args }) => {
    const run = this.prepared.get(text) ?? this.prepare(text);
    // A statement that has failed is not used again.
    this.prepared.delete(text);
    const result = run(args.map(toStored));
    if (this.prepared.size >= MOST_PREPARED) this.prepared.clear();
    this.prepared.set(text, run);
    return result;
  };

  private prepare(text: string): (args: unknown[]) => Result {
    const statement = this.sqlite.prepare(text);
    const columns = statement.columns().map(({ name }) => name);
    if (columns.length === 0) return (args) => ({ rows: [], rowsAffected: statement.run(args).changes });
    const toRow = (values: unknown[]) => {
      const row: Record<string, unknown> = {};
      for (const [index, name] of columns.entries())
        if (!(name in row)) row[name] = fromStored(values[index]);
      return row;
    };
    statement.raw();
    return (args) => ({ rows: (statement.all(args) as unknown[][]).map(toRow), rowsAffected: 0 });
  }
}

/**
 * Brings a file to the disk, beside the one thread that everybody waits for: the database's own way would hold it up
 * at every commit. Those who come while that is going on share the next time.
 */
function settling(file: string) {
  const opened = openSync(file, 'a');
  const settle = joined(() => promisify(fdatasync)(opened));
  return {
    settled: settle.afresh,
    close: () => closeSync(opened),
  };
}

/** How long writers wait for another program that writes, such as one that deletes an account. */
const LONGEST_LOCK = 10 * SECOND;

const isBusy = (error: unknown) => String((error as { code?: string }).code).startsWith('SQLITE_BUSY');

function localDatabase(file: string): Database {
  const writer = new Connection(file);
  const { sqlite } = writer;
  sqlite.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON');
  // The database's own way of waiting would hold up the whole process, readers included.
  sqlite.exec('PRAGMA busy_timeout = 0');
  const log = settling(`${file}-wal`);
  let reader = new Connection(file);
  const renewReader = () => {
    reader.sqlite.close();
    reader = new Connection(file);
  };
  /**
   * Every write takes the lock before its first statement. A statement that is refused it would stay open, and keep all
   * later ones from being committed.
   */
  const lock = async () => {
    for (const asked = performance.now(); ; await wait(20)) {
      try {
        sqlite.exec('BEGIN IMMEDIATE');
        return;
      } catch (error) {
        if (!isBusy(error) || performance.now() - asked > LONGEST_LOCK) throw error;
      }
    }
  };
  // Some errors end a transaction by themselves.
  const rollback = async () => sqlite.inTransaction && sqlite.exec('ROLLBACK');
  return {
    async read(statement) {
      try {
        return await reader.execute(statement);
      } catch (error) {
        // For the same reason it would see nothing new from now on.
        if (isBusy(error)) renewReader();
        throw error;
      }
    },
    async write(statement) {
      await lock();
      try {
        const result = await writer.execute(statement);
        sqlite.exec('COMMIT');
        return result;
      } finally {
        await rollback();
      }
    },
    async begin() {
      await lock();
      return { execute: writer.execute, commit: async () => sqlite.exec('COMMIT'), rollback };
    },
    async migrate(statements) {
      sqlite.exec('PRAGMA foreign_keys = OFF');
      try {
        await lock();
        sqlite.exec([...statements, 'COMMIT'].join(';\n'));
      } finally {
        await rollback();
        sqlite.exec('PRAGMA foreign_keys = ON');
      }
      // What was prepared knows the columns of before.
      writer.prepared.clear();
      renewReader();
    },
    settled: log.settled,
    close() {
      log.close();
      reader.sqlite.close();
      try {
        // Or the file alone would lack what still stands in its log.
        sqlite.exec('PRAGMA wal_checkpoint(TRUNCATE)');
      } catch (error) {
        // On a full disk the log stays where it is, and the next start reads it.
        console.error('The log of the database was not emptied:', (error as Error).message);
      } finally {
        sqlite.close();
      }
    },
  };
}

/** For a tool, which may run beside the server. */
export const openBeside = (dataDir: string, remoteUrl?: string): Database =>
  remoteUrl ? remoteDatabase(remoteUrl) : localDatabase(databaseIn(dataDir));

/** Opens the database for this server alone. */
export function openDatabase(dataDir: string, remoteUrl?: string): Database {
  const unlock = lockFolder(dataDir);
  const database = openBeside(dataDir, remoteUrl);
  return {
    ...database,
    close() {
      database.close();
      unlock();
    },
  };
}
