import { useCallback } from 'react';
import { useWhileShown } from '@/core/time/whileShown';
import type { NewsKind } from './frames';
import { newest, onNews, seeNews } from './news';

/** Whether something has come that the reader has not met yet. */
export const useHasNews = (): boolean => newest.use() !== null;

/** Calls `refresh`, a stable function, when something of that kind has changed while the screen is shown. */
export function useNews(kind: NewsKind, refresh: () => void): void {
  useWhileShown(useCallback(() => onNews(kind, refresh), [kind, refresh]));
}

/** For the list that shows everything new: while the reader looks at it, nothing stays new. */
export function useSeeingNews(): void {
  const id = newest.use();
  useWhileShown(
    useCallback(() => {
      if (id) seeNews(id).catch(() => {});
      return undefined;
    }, [id]),
  );
}
