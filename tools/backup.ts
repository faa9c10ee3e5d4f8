// npm run backup -- FOLDER: a copy of the server's data, also while it runs. The copy is a data folder itself.
import {
  copyFileSync,
  existsSync,
  linkSync,
  lstatSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  renameSync,
  rmdirSync,
  rmSync,
  statSync,
} from 'node:fs';
import path from 'node:path';
import Sqlite from 'libsql';
import { databaseIn } from '../server/base/folder';

const dataDir = path.resolve(process.env.DATA_DIR ?? '.data');
const [folder] = process.argv.slice(2);

function refuse(reason: string): never {
  console.error(reason);
  process.exit(1);
}

/** The copies that lie beside this one. */
let others: string[] = [];

/**
 * An upload never changes once it is whole, so copies share it, or a week of them would fill the disk. The server's own file
 * stays apart: somebody may give a copy to another user.
 */
function copyFile(source: string, copy: string) {
  const upload = path.join('uploads', path.basename(source));
  for (const other of copy.endsWith(upload) ? others : []) {
    const held = path.join(other, upload);
    try {
      if (statSync(held).size === statSync(source).size) return linkSync(held, copy);
    } catch {
      // That copy is older, or its disk or owner does not allow it.
    }
  }
  copyFileSync(source, copy);
}

/**
 * Whatever the server removes or renames meanwhile is not part of the copy, and no failure. What lies behind a link, such
 * as uploads that were moved to a larger disk, is copied itself.
 */
function copyFiles(from: string, to: string) {
  for (const name of readdirSync(from)) {
    const [source, copy] = [path.join(from, name), path.join(to, name)];
    if (/^zemb\.db|\.part$/.test(name)) continue;
    try {
      if (statSync(source).isDirectory()) {
        mkdirSync(copy);
        copyFiles(source, copy);
      } else copyFile(source, copy);
    } catch (error) {
      if (lstatSync(source, { throwIfNoEntry: false })) throw error;
    }
  }
}

if (process.env.DATABASE_URL)
  refuse('This copies a database file, not one behind an address: that one is copied where it lies.');
if (!folder) refuse('Name a folder for the copy: npm run backup -- ~/zemb-backup');
const target = path.resolve(folder);
if (!existsSync(databaseIn(dataDir)))
  refuse(`There is no database in ${dataDir}. DATA_DIR says where it is.`);
if (`${target}${path.sep}`.startsWith(`${dataDir}${path.sep}`))
  refuse(`${target} lies in the data itself. Name a folder outside of ${dataDir}.`);
if (existsSync(target) && readdirSync(target).length > 0) refuse(`${target} is not empty.`);

process.umask(0o077);
let unfinished: string | undefined;
try {
  mkdirSync(path.dirname(target), { recursive: true });
  if (existsSync(target)) rmdirSync(target);
  others = readdirSync(path.dirname(target))
    .map((name) => path.join(path.dirname(target), name))
    .filter((other) => other !== dataDir && existsSync(databaseIn(other)));
  // Only a whole copy gets the name that was asked for.
  unfinished = mkdtempSync(`${target}.unfinished-`);
  // The database comes first: a file that arrives later is merely not asked for.
  const database = new Sqlite(databaseIn(dataDir), { timeout: 10_000 });
  database.prepare('VACUUM INTO ?').run([databaseIn(unfinished)]);
  database.close();
  copyFiles(dataDir, unfinished);
  renameSync(unfinished, target);
} catch (error) {
  if (unfinished) rmSync(unfinished, { recursive: true, force: true });
  refuse(`Nothing was copied: ${(error as Error).message}`);
}
console.log(`Copied ${dataDir} to ${target}.`);
