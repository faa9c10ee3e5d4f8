// npm run delete-account -- USERNAME: removes a person with all that is theirs, also while the server runs.
import { existsSync } from 'node:fs';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { openBeside } from '../server/base/database';
import { databaseIn } from '../server/base/folder';
import { named, type Sql, sql } from '../server/base/sql';
import { Store } from '../server/base/store';

const AT_ONCE = 100;

const username = (process.argv[2] ?? '').replace(/^@/, '').toLowerCase();
const { DATABASE_URL } = process.env;
const dataDir = path.resolve(process.env.DATA_DIR ?? '.data');
if (!DATABASE_URL && !existsSync(databaseIn(dataDir))) {
  console.error(`There is no database in ${dataDir}. DATA_DIR says where it is.`);
  process.exit(1);
}
const store = new Store(openBeside(dataDir, DATABASE_URL));
const id = sql`(SELECT id FROM user WHERE username = ${username})`;
const talks = sql`SELECT id FROM conversation WHERE ${id} IN (oneId, otherId)`;
/** What there is most of after years, by its key. */
const most: [table: string, key: Sql, isTheirs: Sql][] = [
  ['notification', sql`id`, sql`userId = ${id}`],
  ['notification', sql`id`, sql`actorId = ${id}`],
  ['comment', sql`id`, sql`userId = ${id}`],
  ['post', sql`id`, sql`authorId = ${id}`],
  ['message', sql`id`, sql`conversationId IN (${talks})`],
  ['message', sql`id`, sql`senderId = ${id}`],
  ['reaction', sql`postId, userId`, sql`userId = ${id}`],
  ['seen', sql`postId, userId`, sql`userId = ${id}`],
];
// Nobody else can write during a deletion. So the most of it goes in small parts, with everybody's turn in between.
for (const [table, key, isTheirs] of most) {
  const some = sql`SELECT ${key} FROM ${named(table)} WHERE ${isTheirs} LIMIT ${AT_ONCE}`;
  while (await store.run(sql`DELETE FROM ${named(table)} WHERE (${key}) IN (${some})`)) await wait(25);
}
// Everything else of a person goes with them by its reference.
const isGone = await store.run(sql`DELETE FROM user WHERE username = ${username}`);
await store.close();
console.log(isGone ? `${username} is gone.` : `There is nobody called "${username}".`);
process.exit(isGone ? 0 : 1);
