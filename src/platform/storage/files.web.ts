import { addressOf, blobAt, dropAddress } from './blobs.web';
import { exists, inside, mark, run, unmark } from './fileIndex.web';
import { type FileStore, KEPT_FILE } from './fileStore';

const NO_ROOM = 'There is no room left on this device. Delete something, then try again.';

/** Folders are there for as long as something lies in them. */
function list(folder: string): string[] {
  const children = inside(folder).map((uri) => {
    const end = uri.indexOf('/', folder.length);
    return end < 0 ? uri : uri.slice(0, end + 1);
  });
  return [...new Set(children)];
}

const addresses = new Map<string, string>();

function forgetAddress(uri: string): void {
  const address = addresses.get(uri);
  if (address) dropAddress(address);
  addresses.delete(uri);
}

/** Runs what writes files. Marked first, they go with their folder when that is removed meanwhile. */
async function marked(uris: readonly string[], write: () => Promise<unknown>): Promise<void> {
  const added = uris.filter((uri) => !exists(uri));
  uris.forEach(forgetAddress);
  try {
    added.forEach(mark);
    await write();
  } catch (error) {
    // On a full disk the older contents are still there.
    for (const uri of added) {
      const left = await run('readonly', (store) => store.count(uri)).catch(() => 0);
      if (!left) unmark(uri);
    }
    throw (error as DOMException).name === 'QuotaExceededError' ? new Error(NO_ROOM) : error;
  }
}

/** A record lies as it is: the browser may fetch what is in a `Blob` later, when the page that wrote it has ended. */
type Content = Blob | string | Uint8Array;

type Contents = readonly (readonly [uri: string, content: Content])[];

/** Answers whether all are there: once a transaction is told to end, one that fails no longer stops the others. */
async function store(contents: Contents): Promise<boolean> {
  let puts: IDBRequest[] = [];
  await run('readwrite', (files) => {
    puts = contents.map(([uri, content]) => files.put(content, uri));
    // At once, or a page that is just being closed would take it back.
    files.transaction.commit();
    return undefined;
  });
  return puts.every(({ error }) => !error);
}

/** Writes all of them or none. */
const putAll = (contents: Contents): Promise<void> =>
  marked(
    contents.map(([uri]) => uri),
    async () => {
      if (await store(contents)) return;
      // In a private window Safari keeps no `Blob`.
      const plain = contents.map(async ([uri, content]) => {
        const bytes = content instanceof Blob ? new Uint8Array(await content.arrayBuffer()) : content;
        return [uri, bytes] as const;
      });
      if (!(await store(await Promise.all(plain)))) throw new Error('The file could not be written.');
    },
  );

export const put = (uri: string, content: Blob): Promise<void> => putAll([[uri, content]]);

async function content(uri: string): Promise<Content> {
  const here = blobAt(uri);
  if (here) return here;
  if (!uri.startsWith(KEPT_FILE)) {
    const answer = await fetch(uri);
    if (!answer.ok) throw new Error(`The file could not be read (${answer.status}).`);
    return answer.blob();
  }
  const kept = await run<Content | undefined>('readonly', (store) => store.get(uri));
  if (kept === undefined) throw new Error('This file is no longer available.');
  return kept;
}

/** The content behind any address: a file of ours, or what a picker or recorder gave. */
export async function storedBlob(uri: string): Promise<Blob> {
  const found = await content(uri);
  return found instanceof Blob ? found : new Blob([found as BlobPart]);
}

function remove(uri: string): void {
  const isFolder = uri.endsWith('/');
  for (const each of isFolder ? [uri, ...inside(uri)] : [uri]) {
    unmark(each);
    forgetAddress(each);
  }
  // By range: the index may not know them all.
  const contents = isFolder ? IDBKeyRange.bound(uri, `${uri}\uffff`) : uri;
  run('readwrite', (store) => {
    store.delete(contents);
    // At once, or what a page removes just before it is closed would come back.
    store.transaction.commit();
    return undefined;
  }).catch(() => {});
}

async function move(from: string, to: string): Promise<void> {
  if (!exists(from)) throw new Error(`There is no file at ${from}`);
  await marked([to], () =>
    run('readwrite', (store) => {
      const reading = store.get(from);
      reading.onsuccess = () => {
        if (reading.result === undefined) return store.transaction.abort();
        store.put(reading.result, to);
        store.delete(from);
      };
      return reading;
    }),
  );
  unmark(from);
  forgetAddress(from);
}

export const files: FileStore = {
  documents: `${KEPT_FILE}/documents/`,
  cache: `${KEPT_FILE}/cache/`,
  exists,
  makeFolder: () => {},
  list,
  async readText(uri) {
    const found = await content(uri);
    // The timeline's first frame waits for one, which a `Blob` would send through the browser's other processes.
    return typeof found === 'string' ? found : new Blob([found as BlobPart]).text();
  },
  readBytes: async (uri) => new Uint8Array(await (await storedBlob(uri)).arrayBuffer()),
  async write(uri, content, copies = new Map()) {
    const contents: [string, Content][] = [];
    for (const [from, to] of copies) contents.push([to, await storedBlob(from)]);
    await putAll([...contents, [uri, content]]);
  },
  copy: async (from, to) => put(to, await storedBlob(from)),
  move,
  download: async (url, to) => put(to, await storedBlob(url)),
  remove,
  async shown(uri) {
    if (!uri.startsWith(KEPT_FILE)) return uri;
    if (!addresses.has(uri)) {
      const blob = await storedBlob(uri);
      if (!addresses.has(uri)) addresses.set(uri, addressOf(blob));
    }
    return addresses.get(uri)!;
  },
};
