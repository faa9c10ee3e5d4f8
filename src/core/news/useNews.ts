import { useCallback, useRef } from 'react';
import { usePolling, useWhileShown } from '@/core/time/whileShown';
import { isAttended } from '@/platform/system/appState';
import type { NewsKind } from './frames';
import { newest, onNews, seeAnswers, seeNews } from './news';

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
  useSeeing(id, () => id !== null && see(id));
}

/** The same for a conversation, whose answers call until they are read there: seen in the list they are not. */
export function useSeeingAnswers(link: string): void {
  useSeeing(newest.use() ?? '', () => seeAnswers(link));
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
