import { type RequestOptions, request } from '../api';
import { isOffline } from '../connection';
import { failureKind } from '../failure';
import { readCache, saveCache } from './offlineCache';

/** Reads a path of the server. Without a connection it answers at once as it last did for this account. */
export async function requestKept<T>(userId: string, path: string, options?: RequestOptions): Promise<T> {
  const kept = isOffline() ? await readCache<T>(userId, path) : null;
  if (kept !== null) return kept;
  try {
    const answer = await request<T>(path, options);
    void saveCache(userId, path, answer);
    return answer;
  } catch (failure) {
    const copy = failureKind(failure) === 'noConnection' ? await readCache<T>(userId, path) : null;
    if (copy === null) throw failure;
    return copy;
  }
}
