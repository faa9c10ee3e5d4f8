import BlobUtil from 'react-native-blob-util';
import { isFull, NO_ROOM } from '../storage/noRoom';

/**
 * Writes an answer over a file as it arrives, and gives its status. Every other call gathers the whole of its answer in
 * memory, which an archive of somebody's photos does not fit in. This one, too, asks as whoever is signed in.
 */
export async function saveAnswer(url: string, headers: Record<string, string>, uri: string): Promise<number> {
  const path = decodeURI(uri.replace('file://', ''));
  try {
    return (await BlobUtil.config({ path }).fetch('GET', url, headers)).info().status;
  } catch {
    // It says the same of a lost connection.
    throw (await isFull()) ? new Error(NO_ROOM) : new TypeError('Network request failed');
  }
}
