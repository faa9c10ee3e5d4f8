import { useEffect, useState } from 'react';
import { AccessibilityInfo } from 'react-native';

/** Whether the device asks for less motion; a device that cannot tell counts as not asking. */
export const isReduceMotionOn = (): Promise<boolean> =>
  AccessibilityInfo.isReduceMotionEnabled().catch(() => false);

const hearers = new Set<(reduced: boolean) => void>();
let isListening = false;

/** One listener serves all: the web library tells listeners apart by their source text, and so cannot remove them. */
function listen() {
  if (isListening) return;
  isListening = true;
  AccessibilityInfo.addEventListener('reduceMotionChanged', (reduced) => {
    for (const hear of hearers) hear(reduced);
  });
}

/** Null until the device has answered, so that nothing starts to move too early. */
export function useReduceMotion(): boolean | null {
  const [reduced, setReduced] = useState<boolean | null>(null);
  useEffect(() => {
    listen();
    hearers.add(setReduced);
    isReduceMotionOn().then((answer) => hearers.has(setReduced) && setReduced(answer));
    return () => void hearers.delete(setReduced);
  }, []);
  return reduced;
}
