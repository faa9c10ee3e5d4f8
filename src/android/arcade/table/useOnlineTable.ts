/*
 * Keeps one server room up to date for a screen: `onlineTable` holds it, polling and 'tables' news
 * both call its `read`, and the room is put into the viewer's language before it is handed on.
 */
import { useMemo } from 'react';
import { useNews } from '@/core/news/useNews';
import { useHush } from '@/core/push/useHush';
import { usePolling } from '@/core/time/whileShown';
import { useCopy } from '@/design/copy';
import { onlineTable } from './onlineTable';
import { inLanguage, type TableSource } from './room';

const POLL_MS = 1500;

export function useOnlineTable(id: string): TableSource {
  // Made anew only for another id; a new one on every render would lose the held room.
  const { held, read, ...actions } = useMemo(() => onlineTable(id), [id]);
  usePolling(read, POLL_MS, { subject: id });
  // Players hear at once that the turn has passed.
  useNews('tables', read);
  const { table: arrived, ...state } = held.use();
  const { ar } = useCopy();
  const table = useMemo(() => arrived && inLanguage(arrived, ar), [arrived, ar]);
  // Until the room has arrived, the id asked for stands in for its own.
  useHush(`/arcade/room/${table?.id ?? id}`);
  return { table, ...state, ...actions, offline: false, rematch: null, retry: read };
}
