import { File } from 'expo-file-system';
import { blobBytes } from './dataUrl';
import { writeWhole } from './noRoom';

const PIECE = 2 * 1024 * 1024;

/** Writes an answer's body over a file, piece by piece: it may be larger than the script's memory. */
export async function writeBlob(uri: string, content: Blob): Promise<void> {
  const file = new File(uri);
  for (let start = 0; start === 0 || start < content.size; start += PIECE) {
    const end = Math.min(start + PIECE, content.size);
    writeWhole(file, await blobBytes(content.slice(start, end)), start > 0);
  }
}
