// npm run admin -- USERNAME: lets a person answer the support, also while the server runs.
import { existsSync } from 'node:fs';
import path from 'node:path';
import { openBeside } from '../server/base/database';
import { databaseIn } from '../server/base/folder';
import { Store } from '../server/base/store';
import { makeAdmin } from '../server/support/admins';

const [username = ''] = process.argv.slice(2);
const { DATABASE_URL } = process.env;
const dataDir = path.resolve(process.env.DATA_DIR ?? '.data');
// Only without DATABASE_URL is the database looked for in the folder. The check comes before
// anything is opened, so a wrong DATA_DIR ends here with exit code 1.
if (!DATABASE_URL && !existsSync(databaseIn(dataDir))) {
  console.error(`There is no database in ${dataDir}. DATA_DIR says where it is.`);
  process.exit(1);
}
if (!username) {
  console.error('Say who: npm run admin -- USERNAME');
  process.exit(1);
}
const store = new Store(openBeside(dataDir, DATABASE_URL));
const isMade = await makeAdmin(store, username.replace(/^@/, '').toLowerCase());
// Awaited before the exit below, since process.exit waits for nothing that is still pending.
await store.close();
console.log(
  isMade
    ? `${username} is an admin now, and finds in the inbox what members write to the support.`
    : `There is nobody called "${username}".`,
);
process.exit(isMade ? 0 : 1);
