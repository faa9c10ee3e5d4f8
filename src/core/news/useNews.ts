import { useCallback, useRef } from 'react';
import { usePolling, useWhileShown } from '@/core/time/whileShown';
import { isAttended } from '@/platform/system/appState';
import type { NewsKind, SentSight } from './frames';
import { newest, onNews, readNews, seeNews } from './news';

/** Whether something has come that the reader has not met yet. */
export const useHasNews = (): boolean => newest.use() !== null;

/**
 * Calls `refresh`, a stable function, when something of that kind has changed while the screen is shown. What comes
 * meanwhile waits for its promise.
 */
export function useNews(kind: NewsKind, refresh: () => Promise<unknown>): void {
  useWhileShown(useCallback(() => onNews(kind, refresh), [kind, refresh]));
}

const LOOK_AGAIN_MS = 5000;

/**
 * For the list of all that may be new: tells the server, once for each new thing, that the reader is looking. What they
 * have seen there calls them on no other device.
 */
export function useSeeingNews(): void {
  const id = newest.use();
  useSeeing(id, () => id !== null && seeNews(id));
}

/** For what news leads to, a post or a conversation: seen in the list it is not read yet. */
export function useReadingNews(sight: SentSight): void {
  useSeeing(newest.use() ?? '', () => readNews(sight));
}

/** Calls `see` once for each `subject`, as soon as its reader is there; null rests. */
function useSeeing(subject: string | null, see: () => unknown): void {
  const told = useRef<string>(undefined);
  usePolling(
    async () => {
      if (subject === null || subject === told.current || !isAttended()) return;
      await see();
      told.current = subject;
    },
    subject === null ? null : LOOK_AGAIN_MS,
    { subject },
  );
}
