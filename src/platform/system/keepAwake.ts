import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

/** Keeps the screen on, where the device allows it, until the answered function is called. */
export function keepAwake(tag: string): () => void {
  activateKeepAwakeAsync(tag).catch(() => {});
  return () => void deactivateKeepAwake(tag).catch(() => {});
}
