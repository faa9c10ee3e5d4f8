import { files } from '@/platform/storage/files';
import { accountScope } from '../account';
import { DAY } from '../time/dates';

/** Features that keep files for use without a connection ask this first. */
export const KEEPS_OFFLINE: boolean = true;

/** Of copies, and of what somebody has begun and left. */
export const LIFETIME = 7 * DAY;

interface OfflineCacheEntry {
  at: number;
  data: unknown;
}

const fileName = (text: string) => text.replace(/[^A-Za-z0-9_.-]/g, '_');

/** The folder of an account's own files. What is written there makes it. */
export const accountFolder = (userId: string, ...subfolders: string[]): string =>
  `${files.documents}zemb-offline/${[fileName(userId), ...subfolders].join('/')}/`;

const entryFile = (userId: string, key: string) => `${accountFolder(userId, 'cache')}${fileName(key)}.json`;

export async function saveCache(userId: string, key: string, data: unknown): Promise<void> {
  try {
    const entry: OfflineCacheEntry = { at: Date.now(), data };
    await files.write(entryFile(userId, key), JSON.stringify(entry));
  } catch {
    // A copy that cannot be kept is missed only without a connection.
  }
}

export async function readCache<T = unknown>(userId: string, key: string): Promise<T | null> {
  try {
    const file = entryFile(userId, key);
    if (!files.exists(file)) return null;
    const entry: OfflineCacheEntry = JSON.parse(await files.readText(file));
    if (Date.now() - entry.at <= LIFETIME) return entry.data as T;
    files.remove(file);
  } catch {
    // An unreadable copy is none.
  }
  return null;
}

/** The names under which copies lie, for those that begin in one way. Unusual letters in them are "_". */
export const keptUnder = (userId: string, beginning: string): string[] =>
  files
    .list(accountFolder(userId, 'cache'))
    .map((file) => file.slice(file.lastIndexOf('/') + 1, -'.json'.length))
    .filter((name) => name.startsWith(fileName(beginning)));

export function dropCache(userId: string, key: string): void {
  try {
    files.remove(entryFile(userId, key));
  } catch {
    // The entry goes with the sign-out.
  }
}

export async function keepPicture(
  userId: string,
  name: string,
  url: string | null | undefined,
): Promise<void> {
  if (!url) return;
  try {
    const file = accountFolder(userId, 'cache') + fileName(name);
    await files.download(url, file);
    // A slow download can end after the sign-out that emptied the folder.
    if (!accountScope(userId)) files.remove(file);
  } catch {
    // The picture is simply not there without a connection.
  }
}

export function keptPicture(userId: string, name: string): string | undefined {
  try {
    const file = accountFolder(userId, 'cache') + fileName(name);
    return files.exists(file) ? file : undefined;
  } catch {
    return undefined;
  }
}

/** Deletes what an account kept: all of it, or only the copies of server answers. */
export function clearOffline(userId: string, whole: boolean): void {
  try {
    files.remove(whole ? accountFolder(userId) : accountFolder(userId, 'cache'));
  } catch {
    // The next sign-out tries again.
  }
}
