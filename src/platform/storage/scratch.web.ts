import { addressOf, dropAddress } from './blobs.web';
import { files } from './files.web';

/** Held in memory: nothing would ever empty a cache folder of the browser. */
export async function scratchFile(bytes: Uint8Array, type: string): Promise<string> {
  return addressOf(new Blob([bytes as BlobPart], { type }));
}

export const dropScratchFile = dropAddress;

/** For a folder of the cache: here each page begins with an empty one. */
export const dropEarlier = files.remove;
