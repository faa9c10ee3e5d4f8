import { useCallback } from 'react';
import { MINUTE } from '@/core/time/dates';
import { useWhileShown } from '@/core/time/whileShown';
import { keepAwake } from '@/platform/system/keepAwake';
import { useSettings } from './settingsStore';

/** Longer than a table talks between two moves. Bots wait for ever for whoever has fallen asleep over a match. */
const FOLLOWED_MS = 15 * MINUTE;

/** Keeps the screen on over a match, whose `version` is another one after each move; null lets it go dark. */
export function useStayingAwake(version: number | string | null): void {
  const wanted = useSettings().keepAwake && version !== null;
  // Below another screen the match is not followed, so its end would never come.
  useWhileShown(
    // biome-ignore lint/correctness/useExhaustiveDependencies: with each move the time begins anew, as when the phone is taken up again
    useCallback(() => {
      if (!wanted) return;
      const letSleep = keepAwake();
      const timer = setTimeout(letSleep, FOLLOWED_MS);
      return () => {
        clearTimeout(timer);
        letSleep();
      };
    }, [wanted, version]),
  );
}
