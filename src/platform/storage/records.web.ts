import { listed } from './fileIndex.web';
import { type FileStore, MARK } from './fileStore';
import { files } from './files';

/** One write is whole or absent here. */
export const writeRecord: FileStore['write'] = async (file, ...content) => {
  await files.write(file, ...content);
  // The other tabs hear of a file's entry only when its text changes.
  const entry = globalThis.localStorage?.getItem(MARK + file);
  if (entry) localStorage.setItem(MARK + file, entry === '1' ? '2' : '1');
};

/** The records of a folder. */
export async function recordsIn(folder: string): Promise<string[]> {
  await listed;
  return files.list(folder).filter((file) => file.endsWith('.json'));
}
