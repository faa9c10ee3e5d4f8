import * as SecureStore from 'expo-secure-store';
import { type TextStore, withLongValues } from './longValues';
import { NO_ROOM } from './noRoom';
import { withSpareKey } from './spareKey';

const under = (options?: SecureStore.SecureStoreOptions): TextStore => ({
  getItem: (key) => SecureStore.getItemAsync(key, options),
  setItem: (key, value) => SecureStore.setItemAsync(key, value, options),
  deleteItem: (key) => SecureStore.deleteItemAsync(key, options),
});

export const SPARE_KEY: SecureStore.SecureStoreOptions = { keychainService: 'zemb.spare' };

export const { getItem, setItem, deleteItem } = withLongValues(withSpareKey(under(), under(SPARE_KEY)));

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
