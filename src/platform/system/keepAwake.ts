import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

/** Keeps the screen on, where the device allows it, until the answered function is called. */
export function keepAwake(tag: string): () => void {
  // A window that was closed could not be told of the end, and the library would do nothing for the new one.
  deactivateKeepAwake(tag).catch(() => {});
  activateKeepAwakeAsync(tag).catch(() => {});
  return () => void deactivateKeepAwake(tag).catch(() => {});
}
