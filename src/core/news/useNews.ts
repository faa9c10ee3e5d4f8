import { useCallback } from 'react';
import { usePolling, useWhileShown } from '@/core/time/whileShown';
import { isAttended } from '@/platform/system/appState';
import type { NewsKind } from './frames';
import { newest, onNews, seeNews } from './news';

/** Whether something has come that the reader has not met yet. */
export const useHasNews = (): boolean => newest.use() !== null;

/** Calls `refresh`, a stable function, when something of that kind has changed while the screen is shown. */
export function useNews(kind: NewsKind, refresh: () => void): void {
  useWhileShown(useCallback(() => onNews(kind, refresh), [kind, refresh]));
}

const LOOK_AGAIN_MS = 5000;

/** For the list that shows everything new: while the reader looks at it, nothing stays new. */
export function useSeeingNews(): void {
  const id = newest.use();
  usePolling(() => (id && isAttended() ? seeNews(id) : undefined), id ? LOOK_AGAIN_MS : null, {
    subject: id,
  });
}
