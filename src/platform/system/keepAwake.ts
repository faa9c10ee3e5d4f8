import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

/** One for all: the library takes the screen for lit while it holds any, also one from a window that is gone. */
const TAG = 'zemb';
const wishes = new Set<object>();

/**
 * Anew after every change: what has gone with a closed window, or been put out by the call audio, the library takes for
 * lit still.
 */
function light() {
  deactivateKeepAwake(TAG).catch(() => {});
  if (wishes.size > 0) activateKeepAwakeAsync(TAG).catch(() => {});
}

/** Keeps the screen on, where the device allows it, until the answered function is called. */
export function keepAwake(): () => void {
  const wish = {};
  wishes.add(wish);
  light();
  return () => {
    if (wishes.delete(wish)) light();
  };
}
