import { Directory, File, Paths } from 'expo-file-system';
import { moveAsync } from 'expo-file-system/legacy';
import type { FileStore } from './fileStore';

const folderUri = (folder: Directory) => folder.uri.replace(/\/*$/, '/');
const open = (uri: string) => (uri.endsWith('/') ? new Directory(uri) : new File(uri));

export const files: FileStore = {
  documents: folderUri(Paths.document),
  cache: folderUri(Paths.cache),
  exists: (uri) => open(uri).exists,
  makeFolder: (folder) => new Directory(folder).create({ intermediates: true, idempotent: true }),
  list(folder) {
    const opened = new Directory(folder);
    return opened.exists ? opened.list().map((each) => each.uri) : [];
  },
  readText: (uri) => new File(uri).text(),
  readBytes: (uri) => new File(uri).bytes(),
  write: async (uri, content) => new File(uri).write(content),
  copy: (from, to) => new File(from).copy(new File(to), { overwrite: true }),
  // `File.move` first deletes what is in the way; the older call only renames.
  move: (from, to) => moveAsync({ from, to }),
  async download(url, to) {
    await File.downloadFileAsync(url, new File(to), { idempotent: true });
  },
  remove(uri) {
    const found = open(uri);
    if (found.exists) found.delete();
  },
  shown: async (uri) => uri,
};
