import { File } from 'expo-file-system';
import BlobUtil from 'react-native-blob-util';
import { isFull, NO_ROOM } from '../storage/noRoom';
import { checkFile } from './serversFile';

/** The library waits for ever for the rest of an answer whose connection has died without a word. */
const LONGEST_STALL = 60_000;

/**
 * Writes an answer over a file as it arrives, and gives its status. Every other call gathers the whole of its answer in
 * memory, which an archive of somebody's photos does not fit in. This one, too, asks as whoever is signed in.
 */
export async function saveAnswer(url: string, headers: Record<string, string>, uri: string): Promise<number> {
  const path = decodeURI(uri.replace('file://', ''));
  const answer = BlobUtil.config({ path }).fetch('GET', url, headers);
  let arrived = -1;
  const watch = setInterval(() => {
    const { size } = new File(uri);
    if (size === arrived) answer.cancel();
    arrived = size;
  }, LONGEST_STALL);
  try {
    const { status, headers } = (await answer).info();
    checkFile(new File(uri).size, headers['content-type'] ?? headers['Content-Type']);
    return status;
  } catch {
    // It says the same of a lost connection.
    throw (await isFull()) ? new Error(NO_ROOM) : new TypeError('Network request failed');
  } finally {
    clearInterval(watch);
  }
}
