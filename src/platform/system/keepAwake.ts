import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

/** One for all: the library takes the screen for lit while it holds any, also one from a window that is gone. */
const TAG = 'zemb';
const wishes = new Set<object>();

/** Keeps the screen on, where the device allows it, until the answered function is called. */
export function keepAwake(): () => void {
  const wish = {};
  wishes.add(wish);
  // A window that was closed could not be told of the end, and the library would do nothing for the new one.
  deactivateKeepAwake(TAG).catch(() => {});
  activateKeepAwakeAsync(TAG).catch(() => {});
  return () => {
    if (wishes.delete(wish) && wishes.size === 0) deactivateKeepAwake(TAG).catch(() => {});
  };
}
