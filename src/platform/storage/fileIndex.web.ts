import { MARK } from './fileStore';

// Contents lie in IndexedDB. What exists is written down in localStorage as well, one entry for each file,
// because the app asks that at once, from the first moment on and in every tab.

let opened: Promise<IDBDatabase> | undefined;
let isOpening = false;

/**
 * A browser may never answer until it is started anew. From then on there is no database, as where it is blocked: whatever
 * is sent is first written down, and would wait for ever.
 */
const LONGEST_OPENING_MS = 10_000;

function database(): Promise<IDBDatabase> {
  opened ??= new Promise<IDBDatabase>((resolve, reject) => {
    const opening = indexedDB.open('zemb-files', 1);
    isOpening = true;
    setTimeout(() => reject(new Error('The browser does not open its database.')), LONGEST_OPENING_MS);
    opening.onupgradeneeded = () => opening.result.createObjectStore('files');
    opening.onsuccess = () => {
      isOpening = false;
      const held = opening.result;
      opened = Promise.resolve(held);
      // When somebody clears what the browser keeps, the next call begins anew.
      held.onclose = forget;
      held.onversionchange = () => {
        held.close();
        forget();
      };
      resolve(held);
    };
    opening.onerror = () => {
      isOpening = false;
      reject(opening.error);
    };
  }).catch((error) => {
    forget();
    throw error;
  });
  return opened;
}

function forget(): void {
  if (!isOpening) opened = undefined;
}

// Opening takes the browser a while, and the first screen waits for what lies inside.
database().catch(() => {});

/** Runs one transaction; transactions on the store run one after another, in the order asked for. */
export async function run<T>(
  mode: IDBTransactionMode,
  work: (store: IDBObjectStore) => IDBRequest<T> | undefined,
): Promise<T | undefined> {
  const begin = async () => (await database()).transaction('files', mode);
  const transaction = await begin().catch(() => {
    // An iPhone may have ended the connection of a page that was behind another app, and not told it.
    forget();
    return begin();
  });
  const asked = work(transaction.objectStore('files'));
  return new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve(asked?.result);
    transaction.onabort = () => reject(transaction.error ?? new Error('The file could not be written.'));
  });
}

/** Storage that is blocked holds nothing. Screens ask while they are drawn, and must not fail over it. */
function ifAllowed<T>(read: () => T, otherwise: T): T {
  try {
    return read();
  } catch {
    return otherwise;
  }
}

export const exists = (uri: string) => ifAllowed(() => localStorage.getItem(MARK + uri) !== null, false);
export const mark = (uri: string) => localStorage.setItem(MARK + uri, '1');
export const unmark = (uri: string) => ifAllowed(() => localStorage.removeItem(MARK + uri), undefined);

export function inside(folder: string): string[] {
  const start = MARK + folder;
  return ifAllowed(() => Object.keys(localStorage), [])
    .filter((key) => key.startsWith(start) && key.length > start.length)
    .map((key) => key.slice(MARK.length));
}

/** Is there once the contents that earlier versions had left behind are gone. */
const CLEARED = 'zemb-files-cleared';

/**
 * A browser writes its `localStorage` to the disk up to a minute late, but the database at once. After a power cut the
 * index would lack the last files, such as a message that waits for a connection. What earlier versions left unlisted had
 * been sent or thrown away, and must not come back.
 */
async function findUnlisted(): Promise<void> {
  const stored = (await run('readonly', (store) => store.getAllKeys())) ?? [];
  const isLost = localStorage.getItem(CLEARED) !== null;
  for (const uri of stored.map(String)) {
    if (exists(uri)) continue;
    if (!isLost) await run('readwrite', (store) => store.delete(uri));
    // Asked for again, as it may just have been removed.
    else if (await run('readonly', (store) => store.count(uri))) mark(uri);
  }
  localStorage.setItem(CLEARED, '1');
}

/** Ends once the index is whole. */
export const listed = findUnlisted().catch(() => {});
