import { useEffect, useMemo } from 'react';
import { createRemoteSource, type OfflineCopy, type RemoteState, type Transform } from './remoteSource';

export interface RemoteData<T> extends RemoteState<T> {
  /** Loads again, showing that it loads and why it fails. */
  reload(): Promise<void>;
  /** Loads again quietly. */
  refresh(): Promise<void>;
}

/**
 * The answer of a server path: a remembered one at once, refreshed behind it. Another path or transform
 * loads anew, so a transform must be a stable function.
 */
export function useRemote<T = unknown>(
  path: string,
  transform?: Transform<T>,
  offline?: OfflineCopy,
): RemoteData<T> {
  const userId = offline?.userId;
  const name = offline?.name;
  const source = useMemo(
    () => createRemoteSource(path, transform, userId && name ? { userId, name } : undefined),
    [path, transform, userId, name],
  );
  useEffect(() => source.open(), [source]);
  const state = source.store.use();
  return useMemo(() => ({ ...state, reload: source.reload, refresh: source.refresh }), [state, source]);
}
