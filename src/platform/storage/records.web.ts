import { files } from './files';

/** One write is whole or absent here; a page that ends before a second step would lose the record. */
export const writeRecord = (file: string, content: string | Uint8Array): Promise<void> =>
  files.write(file, content);

/** The records of a folder. What older versions have left beside them was written anew long ago. */
export async function recordsIn(folder: string): Promise<string[]> {
  const found = files.list(folder);
  for (const file of found) if (file.endsWith('.tmp')) files.remove(file);
  return found.filter((file) => file.endsWith('.json'));
}
