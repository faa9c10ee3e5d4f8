import { useCallback } from 'react';
import { steadyNow } from '@/core/time/steadyNow';
import { useWhileShown } from '@/core/time/whileShown';
import { usePart } from './useLaidGame';

/** A clock of the milliseconds played: it stands still while the game rests or does not run. */
export function usePlayTime(running = true): () => number {
  const [clock] = usePart('clock', () => ({ played: 0, since: null as number | null }));
  const read = useCallback(
    () => clock.played + (clock.since !== null ? steadyNow() - clock.since : 0),
    [clock],
  );
  useWhileShown(
    useCallback(() => {
      if (!running) return;
      clock.since = steadyNow();
      return () => {
        clock.played = read();
        clock.since = null;
      };
    }, [clock, read, running]),
  );
  return read;
}
