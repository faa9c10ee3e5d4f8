import { useEffect, useState } from 'react';
import { AccessibilityInfo } from 'react-native';

/** Whether the device asks for less motion; a device that cannot tell counts as not asking. */
export const isReduceMotionOn = (): Promise<boolean> =>
  AccessibilityInfo.isReduceMotionEnabled().catch(() => false);

/** Null until the device has answered, so that nothing starts to move too early. */
export function useReduceMotion(): boolean | null {
  const [reduced, setReduced] = useState<boolean | null>(null);
  useEffect(() => {
    let mounted = true;
    isReduceMotionOn().then((answer) => mounted && setReduced(answer));
    const changes = AccessibilityInfo.addEventListener('reduceMotionChanged', setReduced);
    return () => {
      mounted = false;
      changes?.remove();
    };
  }, []);
  return reduced;
}
