import { useTicking } from '@/core/time/whileShown';
import { usePart } from './useLaidGame';

/** The whole seconds that a game has been running in sight. */
export function useSeconds(running: boolean): number {
  const [seconds, setSeconds] = usePart('seconds', () => 0);
  useTicking(() => setSeconds((held) => held + 1), running ? 1000 : null);
  return seconds;
}
