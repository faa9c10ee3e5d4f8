import { type RequestOptions, request } from '../api';
import { isOffline } from '../connection';
import { failureKind } from '../failure';
import { wait } from '../time/wait';
import { readCache, saveCache } from './offlineCache';

/** A line that hangs is given up only after many seconds. What lies here serves long before. */
export const PATIENCE_MS = 1000;

interface KeptOptions extends RequestOptions {
  orKept?: boolean | 'soon';
}

/**
 * Reads a path of the server and keeps the answer. With `orKept` that serves, at once, while there is no connection; with
 * "soon" also where the next one is long in coming, for whoever can do with an older one.
 */
export async function requestKept<T>(
  userId: string,
  path: string,
  { orKept, ...options }: KeptOptions,
): Promise<T> {
  const readKept = async () => (orKept ? readCache<T>(userId, path) : null);
  const kept = isOffline() ? await readKept() : null;
  if (kept !== null) return kept;
  const asked = request<T>(path, options).then((answer) => {
    void saveCache(userId, path, answer);
    return answer;
  });
  try {
    if (orKept !== 'soon') return await asked;
    const early = await Promise.race([asked.then(() => null), wait(PATIENCE_MS).then(readKept)]);
    return early ?? (await asked);
  } catch (failure) {
    const copy = failureKind(failure) === 'noConnection' ? await readKept() : null;
    if (copy === null) throw failure;
    return copy;
  }
}
