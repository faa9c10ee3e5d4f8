import { allowScreenCaptureAsync, preventScreenCaptureAsync } from 'expo-screen-capture';
import { createContext, useEffect, useState } from 'react';
import { inFront } from '../system/inFront';

/**
 * Whether the window around may hold what no capture shall show. The app's own always may; one that opens over it
 * takes the protection along only if that was there before, and never later.
 */
export const InGuardedWindow = createContext(true);

let guards = 0;

/** Longer than any screen takes to fade. */
const FADING_MS = 500;

/**
 * Keeps the app's window out of screenshots and recordings while `on`. What they must not hold shows only while this answers
 * true: from when that is so until a screen that is left has faded.
 */
export function useGuard(on: boolean): boolean {
  const [guardedBy, setGuardedBy] = useState<string>();
  useEffect(() => {
    if (!on) return;
    // The library does not count the holders of one key, so each has its own.
    const key = `guard ${guards++}`;
    let wanted = true;
    preventScreenCaptureAsync(key).then(
      () => wanted && setGuardedBy(key),
      // The app is not in front. What it would show stays away.
      () => {},
    );
    return () => {
      wanted = false;
      setTimeout(() => setGuardedBy((last) => (last === key ? undefined : last)), FADING_MS);
      // What showed has gone by then. But in an app that was left it stays in the window until somebody comes back, and the
      // system shows it in the list of recent apps.
      const release = () => inFront().then(() => allowScreenCaptureAsync(key));
      setTimeout(() => release().catch(() => {}), 2 * FADING_MS);
    };
  }, [on]);
  return guardedBy !== undefined;
}
