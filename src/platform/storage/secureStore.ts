import * as SecureStore from 'expo-secure-store';
import { withLongValues } from './longValues';
import { NO_ROOM } from './noRoom';

export const { getItem, setItem, deleteItem } = withLongValues({
  getItem: (key) => SecureStore.getItemAsync(key),
  setItem: (key, value) => SecureStore.setItemAsync(key, value),
  deleteItem: (key) => SecureStore.deleteItemAsync(key),
});

/**
 * For what nobody could make anew, such as a key. The library takes a value for written that a full disk has no room for:
 * it lies in memory, and is gone with the app.
 */
export async function setLastingItem(key: string, value: string): Promise<void> {
  const before = await getItem(key);
  await setItem(key, value);
  try {
    // To delete something, be it nothing, writes whatever the disk still lacks, and fails where it cannot.
    await SecureStore.deleteItemAsync('zemb.nothing');
  } catch {
    await (before === null ? deleteItem(key) : setItem(key, before)).catch(() => {});
    throw new Error(NO_ROOM);
  }
}
