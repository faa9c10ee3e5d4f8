import { type FileStore, KEPT_FILE } from './fileStore';

// Contents lie in IndexedDB. What exists is written down in localStorage as well, one entry for each file,
// because the app asks that at once, from the first moment on and in every tab.
export const MARK = 'zemb-file-index:';

let opened: Promise<IDBDatabase> | undefined;

function database(): Promise<IDBDatabase> {
  opened ??= new Promise((resolve, reject) => {
    const opening = indexedDB.open('zemb-files', 1);
    opening.onupgradeneeded = () => opening.result.createObjectStore('files');
    opening.onsuccess = () => resolve(opening.result);
    opening.onerror = () => reject(opening.error);
  });
  return opened;
}

// Opening takes the browser a while, and the first screen waits for what lies inside.
if (typeof indexedDB !== 'undefined') database().catch(() => {});

/** Runs one transaction; transactions on the store run one after another, in the order asked for. */
async function run<T>(
  mode: IDBTransactionMode,
  work: (store: IDBObjectStore) => IDBRequest<T> | undefined,
): Promise<T | undefined> {
  const transaction = (await database()).transaction('files', mode);
  const asked = work(transaction.objectStore('files'));
  return new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve(asked?.result);
    transaction.onerror = () => reject(transaction.error);
    transaction.onabort = () => reject(transaction.error);
  });
}

const mark = (uri: string) => localStorage.setItem(MARK + uri, '1');
const unmark = (uri: string) => localStorage.removeItem(MARK + uri);

function inside(folder: string): string[] {
  const start = MARK + folder;
  return Object.keys(localStorage)
    .filter((key) => key.startsWith(start) && key.length > start.length)
    .map((key) => key.slice(MARK.length));
}

const addresses = new Map<string, string>();

function forgetAddress(uri: string): void {
  const address = addresses.get(uri);
  if (address) URL.revokeObjectURL(address);
  addresses.delete(uri);
}

export async function put(uri: string, content: Blob): Promise<void> {
  mark(uri);
  forgetAddress(uri);
  try {
    await run('readwrite', (store) => {
      const writing = store.put(content, uri);
      // At once, or a page that is just being closed would take it back.
      store.transaction.commit();
      return writing;
    });
  } catch (error) {
    unmark(uri);
    throw error;
  }
}

/** The content behind any address: a file of ours, or what a picker or recorder gave. */
export async function storedBlob(uri: string): Promise<Blob> {
  if (!uri.startsWith(KEPT_FILE)) {
    const answer = await fetch(uri);
    if (!answer.ok) throw new Error(`The file could not be read (${answer.status}).`);
    return answer.blob();
  }
  const blob = await run<Blob | undefined>('readonly', (store) => store.get(uri));
  if (!blob) throw new Error(`There is no file at ${uri}`);
  return blob;
}

function remove(uri: string): void {
  const isFolder = uri.endsWith('/');
  for (const each of isFolder ? [uri, ...inside(uri)] : [uri]) {
    unmark(each);
    forgetAddress(each);
  }
  // By range: a page closed at the wrong moment leaves contents that the index does not know.
  const contents = isFolder ? IDBKeyRange.bound(uri, `${uri}\uffff`) : uri;
  run('readwrite', (store) => store.delete(contents)).catch(() => {});
}

async function move(from: string, to: string): Promise<void> {
  if (!files.exists(from)) throw new Error(`There is no file at ${from}`);
  await run('readwrite', (store) => {
    const reading = store.get(from);
    reading.onsuccess = () => {
      if (!reading.result) return store.transaction.abort();
      store.put(reading.result, to);
      store.delete(from);
    };
    return reading;
  });
  // Its folder may have been removed meanwhile, and the content with it.
  if (files.exists(from)) mark(to);
  unmark(from);
  forgetAddress(from);
  forgetAddress(to);
}

export const files: FileStore = {
  documents: `${KEPT_FILE}/documents/`,
  cache: `${KEPT_FILE}/cache/`,
  exists: (uri) => localStorage.getItem(MARK + uri) !== null,
  makeFolder: mark,
  list: (folder) => inside(folder).filter((uri) => !uri.slice(folder.length, -1).includes('/')),
  readText: async (uri) => (await storedBlob(uri)).text(),
  readBytes: async (uri) => new Uint8Array(await (await storedBlob(uri)).arrayBuffer()),
  write: (uri, content) => put(uri, new Blob([content as BlobPart])),
  copy: async (from, to) => put(to, await storedBlob(from)),
  move,
  download: async (url, to) => put(to, await storedBlob(url)),
  remove,
  async shown(uri) {
    if (!uri.startsWith(KEPT_FILE)) return uri;
    if (!addresses.has(uri)) {
      const blob = await storedBlob(uri);
      if (!addresses.has(uri)) addresses.set(uri, URL.createObjectURL(blob));
    }
    return addresses.get(uri)!;
  },
};
