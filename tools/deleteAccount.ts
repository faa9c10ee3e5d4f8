// npm run delete-account -- USERNAME: removes a person with all that is theirs, also while the server runs.
import { existsSync } from 'node:fs';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { openBeside } from '../server/base/database';
import { databaseIn } from '../server/base/folder';
import { named, sql } from '../server/base/sql';
import { Store } from '../server/base/store';

/** What there is most of after years, with the column that names the person. */
const MOST = { notification: ['userId', 'actorId'], comment: ['userId'], post: ['authorId'] };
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
// Nobody else can write during a deletion. So the most of it goes in small parts, with everybody's turn in between.
for (const [table, columns] of Object.entries(MOST)) {
  for (const column of columns) {
    const some = sql`SELECT id FROM ${named(table)} WHERE ${named(column)} = ${id} LIMIT ${AT_ONCE}`;
    while (await store.run(sql`DELETE FROM ${named(table)} WHERE id IN (${some})`)) await wait(25);
  }
}
// Everything else of a person goes with them by its reference.
const isGone = await store.run(sql`DELETE FROM user WHERE username = ${username}`);
await store.close();
console.log(isGone ? `${username} is gone.` : `There is nobody called "${username}".`);
process.exit(isGone ? 0 : 1);
