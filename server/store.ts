import { randomBytes } from 'node:crypto';
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { type Client, createClient, type InValue } from '@libsql/client';

/** A piece of SQL with its values apart. Pieces may stand inside one another. */
export interface Sql {
  text: string;
  args: InValue[];
}

type Value = Sql | InValue | undefined;

const isSql = (value: Value): value is Sql => typeof value === 'object' && value !== null && 'text' in value;

export function sql(strings: TemplateStringsArray, ...values: Value[]): Sql {
  const args: InValue[] = [];
  let text = strings[0];
  values.forEach((value, index) => {
    if (isSql(value)) {
      text += value.text;
      args.push(...value.args);
    } else {
      text += '?';
      args.push(value instanceof Date ? value.toISOString() : (value ?? null));
    }
    text += strings[index + 1];
  });
  return { text, args };
}

/**
 * Ids travel in addresses, file names and keys of the phone: letters, digits, "-" and "_" alone. They begin with
 * the time, so that what belongs to one page of the timeline lies together in the database.
 */
export const newId = () => Date.now().toString(36) + randomBytes(9).toString('base64url');

/** `IN (…)` for any number of values, as one bound argument. */
export const anyOf = (values: readonly string[]) =>
  sql`(SELECT value FROM json_each(${JSON.stringify(values)}))`;

/** The one database of the server. Values of all columns come back as JSON-ready fields of plain records. */
export interface Store {
  client: Client;
  all<Row>(query: Sql): Promise<Row[]>;
  get<Row>(query: Sql): Promise<Row | undefined>;
  /** Runs a statement and tells how many rows it changed. */
  run(query: Sql): Promise<number>;
  /** All or nothing. */
  batch(queries: Sql[]): Promise<void>;
  close(): void;
}

export async function openStore(dataDir: string, url?: string): Promise<Store> {
  if (!url) mkdirSync(dataDir, { recursive: true });
  const client = createClient({
    url: url ?? `file:${path.join(dataDir, 'zemb.db')}`,
    authToken: process.env.DATABASE_TOKEN,
  });
  if (!url) {
    await client.execute('PRAGMA journal_mode = WAL');
    await client.execute('PRAGMA synchronous = NORMAL');
  }
  const execute = ({ text, args }: Sql) => client.execute({ sql: text, args });
  return {
    client,
    all: async <Row>(query: Sql) => (await execute(query)).rows as Row[],
    get: async <Row>(query: Sql) => (await execute(query)).rows[0] as Row | undefined,
    run: async (query) => (await execute(query)).rowsAffected,
    batch: async (queries) => {
      if (queries.length === 0) return;
      await client.batch(
        queries.map(({ text, args }) => ({ sql: text, args })),
        'write',
      );
    },
    close: () => client.close(),
  };
}

interface Column {
  name: string;
  type: string;
  notnull: number;
  dflt_value: string | null;
}

/**
 * Creates what is missing: tables, and columns that a table has gained since the file was made, so that
 * a developer's data outlives an update of the server.
 */
export async function createTables(store: Store, schema: string): Promise<void> {
  const blank = createClient({ url: ':memory:' });
  await blank.executeMultiple(schema);
  const tables = (await blank.execute("SELECT name FROM sqlite_master WHERE type = 'table'")).rows;
  for (const table of tables) {
    const query = { sql: 'SELECT * FROM pragma_table_info(?)', args: [table.name as string] };
    const held = (await store.client.execute(query)).rows.map((column) => column.name);
    if (held.length === 0) continue;
    for (const column of (await blank.execute(query)).rows as unknown as Column[]) {
      if (held.includes(column.name)) continue;
      const rest = `${column.notnull ? ' NOT NULL' : ''}${column.dflt_value ? ` DEFAULT ${column.dflt_value}` : ''}`;
      await store.client.execute(
        `ALTER TABLE "${table.name}" ADD COLUMN "${column.name}" ${column.type}${rest}`,
      );
    }
  }
  blank.close();
  await store.client.executeMultiple(schema);
}
