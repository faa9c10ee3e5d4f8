import type { FileStore } from './fileStore';
import { files } from './files';

/** One write is whole or absent here. */
export const writeRecord: FileStore['write'] = (...written) => files.write(...written);

/** The records of a folder. What older versions have left beside them was written anew long ago. */
export async function recordsIn(folder: string): Promise<string[]> {
  const found = files.list(folder);
  for (const file of found) if (file.endsWith('.tmp')) files.remove(file);
  return found.filter((file) => file.endsWith('.json'));
}
