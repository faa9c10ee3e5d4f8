import * as SecureStore from 'expo-secure-store';
import { withLongValues } from './longValues';

export const { getItem, setItem, deleteItem } = withLongValues({
  getItem: (key) => SecureStore.getItemAsync(key),
  setItem: (key, value) => SecureStore.setItemAsync(key, value),
  deleteItem: (key) => SecureStore.deleteItemAsync(key),
});
