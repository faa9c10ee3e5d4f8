import { useCallback, useRef } from 'react';

/** A function that never changes and always calls the newest `fn`: for timers, gestures and rows of a list. */
export function useLatest<Args extends unknown[], Result>(
  fn: (...args: Args) => Result,
): (...args: Args) => Result {
  const newest = useRef(fn);
  newest.current = fn;
  return useCallback((...args) => newest.current(...args), []);
}
