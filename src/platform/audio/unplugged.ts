import { DeviceEventEmitter } from 'react-native';

/**
 * Tells that the headphones are gone: what was for one person's ears would go on aloud. No library stops it by itself.
 */
export function onUnplugged(listener: () => void): () => void {
  const listening = DeviceEventEmitter.addListener('zembUnplugged', listener);
  return () => listening.remove();
}
