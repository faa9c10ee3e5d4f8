// npm run delete-account -- USERNAME: removes a person with all that is theirs, also while the server runs.
import { existsSync } from 'node:fs';
import path from 'node:path';
import Sqlite from 'libsql';
import { databaseIn } from '../server/base/folder';

const [username = ''] = process.argv.slice(2);
const dataDir = path.resolve(process.env.DATA_DIR ?? '.data');
if (!existsSync(databaseIn(dataDir))) {
  console.error(`There is no database in ${dataDir}. DATA_DIR says where it is.`);
  process.exit(1);
}
const database = new Sqlite(databaseIn(dataDir), { timeout: 10_000 });
// Everything of a person goes with them by its reference, but only where references are minded.
database.exec('PRAGMA foreign_keys = ON');
const { changes } = database.prepare('DELETE FROM user WHERE username = ?').run([username.toLowerCase()]);
console.log(changes ? `${username} is gone.` : `There is nobody called "${username}".`);
process.exit(changes ? 0 : 1);
