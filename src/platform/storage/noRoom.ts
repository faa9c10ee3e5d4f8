import type { File } from 'expo-file-system';
import { getFreeDiskStorageAsync } from 'expo-file-system/legacy';

export const NO_ROOM = 'There is no room left on this phone. Delete something, then try again.';

/** In bytes. Where less is left after a file, the disk may have been full before its end. */
const NEXT_TO_NOTHING = 1024 * 1024;

export const isFull = async (): Promise<boolean> => (await getFreeDiskStorageAsync()) <= NEXT_TO_NOTHING;

/** Of some bytes the library writes as many as there is room for, and says nothing of the rest. */
export function writeWhole(file: File, content: Uint8Array): void {
  file.write(content);
  if (file.size !== content.length) throw new Error(NO_ROOM);
}
