import { Directory, File, Paths } from 'expo-file-system';
import { moveAsync } from 'expo-file-system/legacy';
import { randomUuid } from '../system/random';
import type { FileStore } from './fileStore';
import { isFull, NO_ROOM, writeWhole } from './noRoom';

const folderUri = (folder: Directory) => folder.uri.replace(/\/*$/, '/');
const open = (uri: string) => (uri.endsWith('/') ? new Directory(uri) : new File(uri));
const make = (folder: Directory) => folder.create({ intermediates: true, idempotent: true });

// `File.move` first deletes what is in the way; the older call only renames.
async function move(from: string, to: string): Promise<void> {
  make(new File(to).parentDirectory);
  await moveAsync({ from, to });
}

/** A disk may be full before the end, so the new content is written apart and then takes the file's place. */
async function replace(uri: string, write: (apart: File) => unknown): Promise<void> {
  const apart = new File(Paths.cache, `${randomUuid()}.part`);
  try {
    await write(apart);
    await move(apart.uri, uri);
  } catch (failure) {
    // What the library says of it is for developers, and nobody would know what to do.
    throw (await isFull()) ? new Error(NO_ROOM, { cause: failure }) : failure;
  } finally {
    if (apart.exists) apart.delete();
  }
}

const copy = (from: string, to: string) =>
  replace(to, async (apart) => {
    const given = new File(from);
    await given.copy(apart);
    // Another app may lend a mere stream. It has no length, and the library copies as much of it.
    if (!apart.size) writeWhole(apart, await given.bytes());
  });

export const files: FileStore = {
  documents: folderUri(Paths.document),
  cache: folderUri(Paths.cache),
  exists: (uri) => open(uri).exists,
  makeFolder: (folder) => make(new Directory(folder)),
  list(folder) {
    const opened = new Directory(folder);
    const all = opened.exists ? opened.list() : [];
    return all.map((each) => (each instanceof Directory ? folderUri(each) : each.uri));
  },
  readText: (uri) => new File(uri).text(),
  readBytes: (uri) => new File(uri).bytes(),
  async write(uri, content, copies = new Map()) {
    const added = [...copies.values()].map(open).filter((file) => !file.exists);
    try {
      for (const [from, to] of copies) await copy(from, to);
      await replace(uri, (apart) =>
        typeof content === 'string' ? apart.write(content) : writeWhole(apart, content),
      );
    } catch (error) {
      // Nothing names them, and a full disk has no room for them.
      for (const file of added) if (file.exists) file.delete();
      throw error;
    }
  },
  copy,
  move,
  download: (url, to) => replace(to, (apart) => File.downloadFileAsync(url, apart)),
  remove(uri) {
    const found = open(uri);
    if (found.exists) found.delete();
  },
  shown: async (uri) => uri,
};
