import { useMemo } from 'react';
import { useNews } from '@/core/news/useNews';
import { useHush } from '@/core/push/useHush';
import { usePolling } from '@/core/time/whileShown';
import { onlineTable } from './onlineTable';
import type { TableSource } from './room';

const POLL_MS = 1500;

export function useOnlineTable(id: string): TableSource {
  const { held, read, ...actions } = useMemo(() => onlineTable(id), [id]);
  usePolling(read, POLL_MS, { subject: id });
  // Players hear at once that the turn has passed.
  useNews('tables', read);
  const state = held.use();
  useHush(`/arcade/room/${state.table?.id ?? id}`);
  return { ...state, ...actions, offline: false, rematch: null, retry: read };
}
