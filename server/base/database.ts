import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { type Client, createClient, type InValue } from '@libsql/client';

export interface Statement {
  text: string;
  args: InValue[];
}

export interface Result {
  rows: unknown[];
  rowsAffected: number;
}

export interface OpenTransaction {
  execute(statement: Statement): Promise<Result>;
  commit(): Promise<void>;
  rollback(): Promise<void>;
}

/** The database as it is, without order: the store sees to it that only one writes at a time. */
export interface Database {
  /** Sees what is committed, also while a transaction is open. */
  read(statement: Statement): Promise<Result>;
  write(statement: Statement): Promise<Result>;
  begin(): Promise<OpenTransaction>;
  /** All or nothing, with foreign keys switched off, so that a table can be replaced. */
  migrate(statements: string[]): Promise<void>;
  close(): void;
}

const executeOn =
  (target: Pick<Client, 'execute'> | Awaited<ReturnType<Client['transaction']>>) =>
  ({ text, args }: Statement) =>
    target.execute({ sql: text, args });

export async function openDatabase(dataDir: string, remote?: string): Promise<Database> {
  mkdirSync(dataDir, { recursive: true });
  const connect = () =>
    remote
      ? createClient({ url: remote, authToken: process.env.DATABASE_TOKEN })
      : createClient({ url: `file:${path.join(dataDir, 'zemb.db')}`, concurrency: 1 });
  const [writer, reader] = [connect(), connect()];
  if (!remote) {
    await writer.executeMultiple(
      'PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON',
    );
  }
  return {
    read: executeOn(reader),
    write: executeOn(writer),
    async begin() {
      const open = await writer.transaction('write');
      return { execute: executeOn(open), commit: () => open.commit(), rollback: () => open.rollback() };
    },
    async migrate(statements) {
      await writer.migrate(statements);
      reader.reconnect();
    },
    close() {
      reader.close();
      writer.close();
    },
  };
}
