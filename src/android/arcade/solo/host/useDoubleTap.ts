import { useCallback, useRef } from 'react';
import { steadyNow } from '@/core/time/steadyNow';
import { UNREAD_MS } from '@/platform/touch/secondTap';

/**
 * Tells the second half of a double tap on the same thing. Where hints and mistakes are few it must cost no other one:
 * nobody has seen yet what the first has done.
 */
export function useDoubleTap(): (thing: string) => boolean {
  const last = useRef({ thing: '', time: -Infinity });
  return useCallback((thing) => {
    const time = steadyNow();
    const { current } = last;
    if (thing === current.thing && time - current.time < UNREAD_MS) return true;
    last.current = { thing, time };
    return false;
  }, []);
}
