import { useCallback, useState } from 'react';
import { useLatest } from '@/core/latest';
import { useWhileShown } from '@/core/time/whileShown';

/** Calls the newest `then` once, after `ms` in sight; null rests. Another `ms` or `since` waits from zero. */
export function useWait(then: () => void, ms: number | null, since: unknown): void {
  const newest = useLatest(then);
  useWhileShown(
    // biome-ignore lint/correctness/useExhaustiveDependencies: another `since` starts anew
    useCallback(() => {
      if (ms === null) return;
      const timer = setTimeout(newest, ms);
      return () => clearTimeout(timer);
    }, [ms, since, newest]),
  );
}

/** Whether a game of reflexes runs. It pauses when it goes out of sight, and waits for the player to go on. */
export function useRunning() {
  const [running, setRunning] = useState(false);
  useWhileShown(useCallback(() => () => setRunning(false), []));
  return [running, setRunning] as const;
}
