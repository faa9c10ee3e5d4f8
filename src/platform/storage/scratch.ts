import { randomUuid } from '../system/random';
import { files } from './files';

const ENDINGS = { 'image/jpeg': 'jpg', 'image/png': 'png', 'application/octet-stream': 'bin' };

const FOLDER = `${files.cache}scratch/`;

/** A file that is needed only while the app runs; copy it to keep it. */
export async function scratchFile(bytes: Uint8Array, type: keyof typeof ENDINGS): Promise<string> {
  const uri = `${FOLDER}${randomUuid()}.${ENDINGS[type]}`;
  await files.write(uri, bytes);
  return uri;
}

export function dropScratchFile(uri: string): void {
  try {
    files.remove(uri);
  } catch {
    // The system empties the cache in its own time.
  }
}

/** What an earlier start has left in a folder of the cache goes with time, see `OldFiles` in `native/`. */
export const dropEarlier = (_folder: string): void => {};
