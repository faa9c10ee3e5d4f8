import { createClient } from '@libsql/client';
import { named, sql } from './sql';
import type { Store } from './store';
import { CannotStart, isUnreadable } from './trouble';

/** A table, index or trigger, with the text that made it. */
interface Definition {
  type: string;
  name: string;
  owner: string;
  text: string;
}

const DEFINITIONS = sql`SELECT type, name, tbl_name AS owner, sql AS text FROM sqlite_master
  WHERE sql IS NOT NULL AND name NOT LIKE 'sqlite_%' ORDER BY rowid`;

/** Columns that nothing needs any more: the copy into a newer table leaves them out, whatever they hold. */
const DROPPED = [
  'post.idempotencyKey',
  'mailedCode.userId',
  'mailedCode.purpose',
  'tableMessage.senderSeat',
  'lastRing.isReaction',
];

/** Columns whose values the copy words anew. */
const REWORDED: Record<string, string> = { 'feature.userId': `nullif("userId", '')` };

/** Says why data stays as it is, and only of rows that no newer table can take that they may have to go. */
export function cannotUpdate(error: unknown): Error {
  const { message, code = '' } = error as Error & { code?: string };
  if (!code.startsWith('SQLITE_') || isUnreadable(error)) return error as Error;
  const reason = message.replace(/^(SQLITE_\w+: )+/, '');
  const still = 'Nothing was changed, and the version that ran with it last still does.';
  return new CannotStart(
    code.startsWith('SQLITE_CONSTRAINT') || reason.includes('has no column named')
      ? `The stored data does not fit this version of the server (${reason}). ${still} "npm start -- --fresh" forgets the data and begins anew.`
      : `The stored data could not be brought up to this version of the server (${reason}). ${still}`,
  );
}

/** The schema as the database itself words it. It may build on the sign-in library's table of people. */
async function definitionsOf(schema: string, people = ''): Promise<Definition[]> {
  const blank = createClient({ url: ':memory:' });
  await blank.executeMultiple(`${people}; ${schema}`);
  const { rows } = await blank.execute(DEFINITIONS.text);
  blank.close();
  return rows as unknown as Definition[];
}

/** A column that the new table lacks, or a row that breaks one of its rules, makes the copy fail. */
async function replacement(store: Store, { name, text }: Definition): Promise<string[]> {
  const held = await store.all<{ name: string }>(sql`SELECT name FROM pragma_table_info(${name})`);
  const kept = held.filter((column) => !DROPPED.includes(`${name}.${column.name}`));
  const columns = kept.map((column) => `"${column.name}"`);
  const values = kept.map((column, index) => REWORDED[`${name}.${column.name}`] ?? columns[index]);
  return [
    `CREATE TABLE outdated AS SELECT * FROM "${name}"`,
    `DROP TABLE "${name}"`,
    text,
    `INSERT INTO "${name}" (${columns}) SELECT ${values} FROM outdated`,
    'DROP TABLE outdated',
  ];
}

/** Only new ones are against an update: whoever deletes a row by hand, in a program of their own, leaves some behind. */
const noMoreOrphansThan = (held: number) => [
  `CREATE TABLE orphans (count INTEGER CONSTRAINT "rows that belong to nothing" CHECK (count <= ${held}))`,
  'INSERT INTO orphans SELECT count(*) FROM pragma_foreign_key_check',
  'DROP TABLE orphans',
];

interface Column {
  owner: string;
  name: string;
}

const columnsOf = (store: Store) =>
  store.all<Column>(sql`SELECT held.name AS owner, part.name FROM sqlite_master AS held
    JOIN pragma_table_info(held.name) AS part WHERE held.type = 'table'`);

/**
 * The sign-in library adds the columns that its tables lack, by itself and for good. Where the rest of an update fails
 * the answer takes them away again.
 */
export async function rememberColumns(store: Store): Promise<() => Promise<void>> {
  const before = await columnsOf(store);
  return async () => {
    for (const { owner, name } of await columnsOf(store)) {
      const ofTable = before.filter((column) => column.owner === owner);
      if (ofTable.length === 0 || ofTable.some((column) => column.name === name)) continue;
      await store.run(sql`ALTER TABLE ${named(owner)} DROP COLUMN ${named(name)}`);
    }
  };
}

/**
 * Brings the database up to the schema, so that a developer's data outlives an update of the server. Where that
 * would cost a value or break a rule, nothing is changed and the server does not start.
 */
export async function createTables(store: Store, schema: string): Promise<void> {
  const held = new Map((await store.all<Definition>(DEFINITIONS)).map(({ name, text }) => [name, text]));
  const wanted = await definitionsOf(schema, held.get('user'));
  const changed = new Set(wanted.filter(({ name, text }) => held.get(name) !== text).map(({ name }) => name));
  if (changed.size === 0) return;

  const outdated = wanted.filter(({ name, owner }) => changed.has(name) || changed.has(owner));
  const isReplaced = ({ type, name }: Definition) => type === 'table' && held.has(name);
  const steps: string[] = [];
  for (const each of outdated) {
    if (isReplaced(each)) steps.push(...(await replacement(store, each)));
    else steps.push(`DROP ${each.type} IF EXISTS "${each.name}"`, each.text);
  }
  // New tables and indexes leave no row without its owner, and after years a look at all takes most of an update.
  if (outdated.some(isReplaced)) {
    const orphans = await store.all(sql`SELECT 1 FROM pragma_foreign_key_check`);
    steps.push(...noMoreOrphansThan(orphans.length));
  }
  try {
    await store.migrate(steps);
  } catch (error) {
    throw cannotUpdate(error);
  }
}
