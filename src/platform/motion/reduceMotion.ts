import { useEffect } from 'react';
import { AccessibilityInfo } from 'react-native';
import { createStore } from '../system/store';

/** Whether the device asks for less motion; a device that cannot tell counts as not asking. */
export const isReduceMotionOn = (): Promise<boolean> =>
  AccessibilityInfo.isReduceMotionEnabled().catch(() => false);

const reduced = createStore<boolean | null>(null);
let isListening = false;

/** One listener serves all: the web library tells listeners apart by their source text, and so cannot remove them. */
function listen() {
  if (isListening) return;
  isListening = true;
  AccessibilityInfo.addEventListener('reduceMotionChanged', reduced.set);
  // A change may come before this answer, and is the newer one.
  isReduceMotionOn().then((answer) => reduced.set((held) => held ?? answer));
}

/** Null until the device has answered, so that nothing starts to move too early. */
export function useReduceMotion(): boolean | null {
  useEffect(listen, []);
  return reduced.use();
}
