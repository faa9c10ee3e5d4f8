// biome-ignore lint/correctness/useReactNativePlatformComponents: the phone is always an Android one
import { DeviceEventEmitter, PermissionsAndroid } from 'react-native';
import InCallManager from 'react-native-incall-manager';
import { type MediaStream, mediaDevices, type RTCPeerConnection } from 'react-native-webrtc';
import { apiLevel } from '../system/deviceInfo';
import { keepAwake } from '../system/keepAwake';

export { RTCPeerConnection } from 'react-native-webrtc';
export type Stream = MediaStream;

export const openMicrophone = (): Promise<Stream> => mediaDevices.getUserMedia({ audio: true });

/** The phone plays whatever arrives by itself. */
export const playStream = (_stream: Stream) => () => {};

/** Measures how loud a microphone is, from 0 to 1: each call that it goes out on tells that. */
export const meterOf = (_microphone: Stream, call: RTCPeerConnection) => ({
  async level(): Promise<number> {
    const rows: { type: string; audioLevel?: number }[] = [];
    (await call.getSenders()[0].getStats()).forEach((row: (typeof rows)[number]) => void rows.push(row));
    return rows.find(({ type }) => type === 'media-source')?.audioLevel ?? 0;
  },
  stop() {},
});

/** The first system that hides a Bluetooth headset from an app without the right to it. */
const HIDES_HEADSETS_SINCE = 31;

/** The first system that gives a call its loudspeaker or headset back after a phone call. Before, all apps share one choice. */
const GIVES_BACK_SINCE = 31;

let letSleep = () => {};

/** Asking for video gives the loudspeaker; an audio call would go to the earpiece and darken the screen. */
const takeSound = () => InCallManager.start({ media: 'video' });

export async function startCallAudio(): Promise<void> {
  // Who refuses talks through the phone itself.
  if (apiLevel >= HIDES_HEADSETS_SINCE) {
    await PermissionsAndroid.request(PermissionsAndroid.PERMISSIONS.BLUETOOTH_CONNECT).catch(() => {});
  }
  takeSound();
  // In the dark nobody would be heard.
  letSleep = keepAwake();
}

export async function stopCallAudio(): Promise<void> {
  InCallManager.stop();
  // It lets the screen go dark whoever still wants it on. This is answered after that, and then they have it back.
  await InCallManager.abandonAudioFocus();
  letSleep();
}

/** Tells when a phone call takes the sound (true), and when it has ended. Nothing gives way to it by itself. */
export function onPhoneCall(listener: (taken: boolean) => void): () => void {
  let taken = false;
  const listening = DeviceEventEmitter.addListener('onAudioFocusChange', ({ eventText }) => {
    if (taken && eventText === 'AUDIOFOCUS_GAIN' && apiLevel < GIVES_BACK_SINCE) {
      InCallManager.stop();
      takeSound();
    }
    taken = eventText === 'AUDIOFOCUS_LOSS_TRANSIENT';
    listener(taken);
  });
  return () => listening.remove();
}
