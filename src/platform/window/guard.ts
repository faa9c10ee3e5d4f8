import { allowScreenCaptureAsync, preventScreenCaptureAsync } from 'expo-screen-capture';
import { createContext, useEffect, useId, useState } from 'react';

/**
 * Whether the window around may hold what no capture shall show. The app's own always may; one that opens over it
 * takes the protection along only if that was there before, and never later.
 */
export const InGuardedWindow = createContext(true);

/** Keeps the app's window out of screenshots and recordings while `on`. Answers true once that is so. */
export function useGuard(on: boolean): boolean {
  // The library does not count the holders of one key, so each has its own.
  const key = useId();
  const [guarded, setGuarded] = useState(false);
  useEffect(() => {
    if (!on) return;
    let wanted = true;
    preventScreenCaptureAsync(key).then(
      () => wanted && setGuarded(true),
      // The app is not in front. What it would show stays away.
      () => {},
    );
    return () => {
      wanted = false;
      setGuarded(false);
      allowScreenCaptureAsync(key).catch(() => {});
    };
  }, [on, key]);
  return guarded;
}
