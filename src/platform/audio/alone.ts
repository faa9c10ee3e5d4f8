import { DeviceEventEmitter, NativeModules } from 'react-native';

type Sound = 'note' | 'video';

/**
 * Other apps' music rests for this sound, and goes on once it is no longer wanted. The libraries would end it for good, or
 * hold it up for the sounds of the interface too, so they are told to mix with it.
 */
export const playAlone = (sound: Sound, wanted: boolean): void =>
  NativeModules.ZembDevice.playAlone(sound, wanted);

/**
 * Tells that something else has taken the phone's sound for good (-1), as other music does, or for a while, as a call does.
 * It then comes back (1). Older systems also tell of a notification's sound (-3), beside which this one may go on.
 */
export function onPlayedOver(sound: Sound, listener: (change: number) => void): () => void {
  const heard = (change: number) => change !== -3 && listener(change);
  const listening = DeviceEventEmitter.addListener(`zembPlayedOver ${sound}`, heard);
  return () => listening.remove();
}
