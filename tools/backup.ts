// npm run backup -- FOLDER: a copy of the server's data, also while it runs. The copy is a data folder itself.
import { cpSync, existsSync, mkdirSync, readdirSync } from 'node:fs';
import path from 'node:path';
import Sqlite from 'libsql';
import { databaseIn } from '../server/base/folder';

const dataDir = path.resolve(process.env.DATA_DIR ?? '.data');
const [folder] = process.argv.slice(2);

function refuse(reason: string): never {
  console.error(reason);
  process.exit(1);
}

if (!folder) refuse('Name a folder for the copy: npm run backup -- ~/zemb-backup');
const target = path.resolve(folder);
if (!existsSync(databaseIn(dataDir)))
  refuse(`There is no database in ${dataDir}. DATA_DIR says where it is.`);
if (existsSync(target) && readdirSync(target).length > 0) refuse(`${target} is not empty.`);

process.umask(0o077);
mkdirSync(target, { recursive: true });
// The database comes first: a file that arrives later is merely not asked for.
const database = new Sqlite(databaseIn(dataDir), { timeout: 10_000 });
database.prepare('VACUUM INTO ?').run([databaseIn(target)]);
database.close();
for (const name of readdirSync(dataDir)) {
  if (!name.startsWith('zemb.db'))
    cpSync(path.join(dataDir, name), path.join(target, name), { recursive: true });
}
console.log(`Copied ${dataDir} to ${target}.`);
