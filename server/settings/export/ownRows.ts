import { setImmediate } from 'node:timers/promises';
import { listOf, named, type Sql, sql } from '../../base/sql';
import type { Store } from '../../base/store';

/** What opens an account or its messages, and what is kept of several people in one row. */
const WITHHELD_TABLES = [
  'session',
  'account',
  'twoFactor',
  'once',
  'pushInstallation',
  'pushToken',
  'keyHolder',
  'conversation',
  'arcadeTable',
];

/** Secrets go by their names, so that a new table's are left out unasked. */
const SECRET = /token|secret|password|hash|salt/i;

/** Other people's words. */
const WITHHELD_COLUMNS = [
  'notification.content',
  'postReport.words',
  'tableReport.words',
  'boofReport.caption',
  'pastBoof.caption',
];

/** Lists of people that belong to whoever drew them up, and not to those on them. */
const LISTS = /Recipient$/;

/** Columns that say whose a row is, where it names several people. */
const OWNERS = ['userId', 'senderId', 'authorId'];

/** Re-posts once kept a copy of what they show. */
const REWORDED: Record<string, Sql> = { 'post.details': sql`json_remove(details, '$.rezemb') AS details` };

export interface OwnRows {
  table: string;
  query: Sql;
}

interface Reference {
  column: string;
  parent: string;
  target: string;
}

/** In the order of the table's columns. One that names no column means its parent's key. */
const referencesOf = (store: Store, table: string) =>
  store.all<Reference>(sql`SELECT "from" AS column, "table" AS parent,
      coalesce("to", (SELECT name FROM pragma_table_info(link."table") WHERE pk = link.seq + 1)) AS target
    FROM pragma_foreign_key_list(${table}) AS link JOIN pragma_table_info(${table}) AS own ON own.name = link."from"
    ORDER BY own.cid`);

/** Picks a person's rows of a table; nothing where the table holds nobody's. */
async function ownership(store: Store, table: string, userId: string): Promise<Sql | undefined> {
  if (table === 'user') return sql`id = ${userId}`;
  if (WITHHELD_TABLES.includes(table)) return undefined;
  // The staff's answers are written to the member and about the member.
  if (table === 'supportMessage')
    return sql`(senderId = ${userId} OR threadId IN (SELECT id FROM supportThread WHERE userId = ${userId}))`;
  const references = (await referencesOf(store, table)).filter(({ parent }) => parent !== table);
  const people = LISTS.test(table) ? [] : references.filter(({ parent }) => parent === 'user');
  const owner = OWNERS.flatMap((name) => people.filter(({ column }) => column === name))[0] ?? people[0];
  if (owner) return sql`${named(owner.column)} = ${userId}`;
  const [first] = references;
  const theirs = first && (await ownership(store, first.parent, userId));
  return (
    theirs &&
    sql`${named(first.column)} IN (SELECT ${named(first.target)} FROM ${named(first.parent)} WHERE ${theirs})`
  );
}

/**
 * A person's rows in every table, found by the foreign keys: a row is that of its owner's column, else of the first person
 * whom it names, else of whoever has the row that it refers to.
 */
export async function ownRows(store: Store, userId: string): Promise<OwnRows[]> {
  const tables = await store.all<{ name: string }>(
    sql`SELECT name FROM sqlite_master WHERE type = 'table' ORDER BY name`,
  );
  const found: OwnRows[] = [];
  for (const { name: table } of tables) {
    // A read holds the process until it is done, so other requests get their turn in between.
    await setImmediate();
    const theirs = await ownership(store, table, userId);
    if (!theirs || !(await store.get(sql`SELECT 1 FROM ${named(table)} WHERE ${theirs} LIMIT 1`))) continue;
    const columns = await store.all<{ name: string }>(sql`SELECT name FROM pragma_table_info(${table})`);
    const given = columns.filter(
      ({ name }) => !SECRET.test(name) && !WITHHELD_COLUMNS.includes(`${table}.${name}`),
    );
    found.push({
      table,
      query: sql`SELECT ${listOf(given.map(({ name }) => REWORDED[`${table}.${name}`] ?? named(name)))} FROM ${named(table)} WHERE ${theirs}`,
    });
  }
  return found;
}
