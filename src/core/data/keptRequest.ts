import { type RequestOptions, request } from '../api';
import { isOffline } from '../connection';
import { failureKind } from '../failure';
import { readCache, saveCache } from './offlineCache';

/** Reads a path of the server and keeps the answer. With `orKept` that serves, at once, while there is no connection. */
export async function requestKept<T>(
  userId: string,
  path: string,
  { orKept, ...options }: RequestOptions & { orKept?: boolean },
): Promise<T> {
  const readKept = async () => (orKept ? readCache<T>(userId, path) : null);
  const kept = isOffline() ? await readKept() : null;
  if (kept !== null) return kept;
  try {
    const answer = await request<T>(path, options);
    void saveCache(userId, path, answer);
    return answer;
  } catch (failure) {
    const copy = failureKind(failure) === 'noConnection' ? await readKept() : null;
    if (copy === null) throw failure;
    return copy;
  }
}
