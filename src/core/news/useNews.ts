import { useCallback, useRef } from 'react';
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

/**
 * For a screen that shows what may be new: the list of all of it, or what some of it leads to. `see` tells the server,
 * once for each new thing, that the reader is looking; what they have met calls them on no other device.
 */
export function useSeeingNews(see: (id: string) => Promise<unknown> = seeNews): void {
  const id = newest.use();
  const told = useRef<string>(undefined);
  usePolling(
    async () => {
      if (id === null || id === told.current || !isAttended()) return;
      await see(id);
      told.current = id;
    },
    id === null ? null : LOOK_AGAIN_MS,
    { subject: id },
  );
}
