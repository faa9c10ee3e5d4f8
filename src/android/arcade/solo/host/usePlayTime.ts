import { useCallback, useRef } from 'react';
import { steadyNow } from '@/core/time/steadyNow';
import { useWhileShown } from '@/core/time/whileShown';
import { usePart } from './useLaidGame';

/** A clock of the milliseconds played: it stands still while the game rests or does not run. */
export function usePlayTime(running = true): () => number {
  const [clock] = usePart('clock', () => ({ played: 0 }));
  const since = useRef<number>(undefined);
  // Each reading counts at once: where a browser closes its page, the game is written down before its clock has stopped.
  const read = useCallback(() => {
    if (since.current !== undefined) {
      const now = steadyNow();
      clock.played += now - since.current;
      since.current = now;
    }
    return clock.played;
  }, [clock]);
  useWhileShown(
    useCallback(() => {
      if (!running) return;
      since.current = steadyNow();
      return () => {
        read();
        since.current = undefined;
      };
    }, [read, running]),
  );
  return read;
}
