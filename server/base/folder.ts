import { existsSync, mkdirSync, readdirSync, rmSync } from 'node:fs';
import path from 'node:path';
import { createInterface } from 'node:readline/promises';
import Sqlite from 'libsql';
import { CannotStart } from './trouble';

const LOCK = 'zemb.db-lock';

/** What the server puts into its folder. The rest of it, such as packages of the app, is not its own. */
const OWN = /^(zemb\.db.*|uploads|secret)$/;

export const databaseIn = (dataDir: string) => path.join(dataDir, 'zemb.db');

/**
 * Keeps every other server out of a folder, until the answer is called. A transaction on an empty database is a lock
 * that the system itself gives up when the process ends, in whatever way it does.
 */
export function lockFolder(dataDir: string): () => void {
  mkdirSync(dataDir, { recursive: true });
  const lock = new Sqlite(path.join(dataDir, LOCK));
  try {
    lock.exec('PRAGMA journal_mode = MEMORY; BEGIN EXCLUSIVE');
  } catch (error) {
    lock.close();
    if ((error as { code?: string }).code !== 'SQLITE_BUSY') throw error;
    throw new CannotStart(
      `A server is running with the data in ${dataDir}. Stop it first, or name another folder in DATA_DIR.`,
    );
  }
  return () => lock.close();
}

/** How many accounts a database holds beside those of the demo; nothing where it cannot be read. */
function membersIn(file: string): number | undefined {
  if (!existsSync(file)) return 0;
  try {
    const database = new Sqlite(file);
    const [{ count }] = database
      .prepare("SELECT count(*) AS count FROM user WHERE email NOT LIKE '%@demo.example'")
      .all([]) as { count: number }[];
    database.close();
    return count;
  } catch {
    return undefined;
  }
}

async function askToLose(members: number | undefined, dataDir: string): Promise<void> {
  const accounts = members === 1 ? '1 account' : `${members} accounts`;
  const held = members === undefined ? 'a database that cannot be read' : `${accounts} beside the demo's`;
  const loss = `${dataDir} holds ${held}, with everything written there.`;
  if (!process.stdin.isTTY)
    throw new CannotStart(`${loss} Begin anew in a terminal, where you are asked first.`);
  const terminal = createInterface({ input: process.stdin, output: process.stdout });
  const answer = await terminal.question(`${loss} Type "forget" to lose it: `);
  terminal.close();
  if (answer.trim() !== 'forget') throw new CannotStart('Nothing was forgotten.');
}

/** Empties the folder for a new beginning, and asks first if anybody's own account is in it. */
export async function forgetData(dataDir: string): Promise<void> {
  const unlock = lockFolder(dataDir);
  try {
    const members = membersIn(databaseIn(dataDir));
    if (members !== 0) await askToLose(members, dataDir);
    for (const name of readdirSync(dataDir)) {
      if (OWN.test(name) && name !== LOCK) rmSync(path.join(dataDir, name), { recursive: true });
    }
  } finally {
    unlock();
  }
}
