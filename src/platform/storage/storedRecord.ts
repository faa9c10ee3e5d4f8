import { getItem } from './secureStore';

/**
 * The record under a key of the secure store: null where there is none, or only a damaged one. A read that fails
 * rejects, for it says nothing of what is there.
 */
export async function storedRecord<T extends object>(key: string): Promise<T | null> {
  const text = await getItem(key);
  try {
    const record = JSON.parse(text ?? 'null');
    return typeof record === 'object' ? record : null;
  } catch {
    return null;
  }
}
