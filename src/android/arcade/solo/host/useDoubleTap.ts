import { useCallback, useRef } from 'react';
import { steadyNow } from '@/core/time/steadyNow';
import { UNREAD_MS } from '@/platform/touch/secondTap';

/**
 * Tells the second half of a double tap on the same thing, or at the same place. Where hints and mistakes are few it must
 * cost no other one, and where a piece has left it must not play the next: nobody has seen yet what the first has done.
 */
export function useDoubleTap<Thing = string>(
  isSame: (one: Thing, other: Thing) => boolean = Object.is,
): (thing: Thing) => boolean {
  const last = useRef<{ thing: Thing; time: number }>(undefined);
  return useCallback(
    (thing) => {
      const time = steadyNow();
      const { current } = last;
      if (current && time - current.time < UNREAD_MS && isSame(current.thing, thing)) return true;
      last.current = { thing, time };
      return false;
    },
    [isSame],
  );
}
