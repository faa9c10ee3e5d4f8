import { DeviceEventEmitter } from 'react-native';
import ScreenGuard from 'react-native-screenguard';
import { isActive, onActiveChange } from '../system/appState';

let recording = false;

export const isRecording = (): boolean => recording;

export const onRecording = (listener: (active: boolean) => void): { remove(): void } =>
  DeviceEventEmitter.addListener('onScreenRecordingCaptured', (event) => listener(event.isRecording));

/** Android 15 and later tell of a recording's start and end, and nothing of one that runs: so listen from the start. */
function listen(inFront: boolean): void {
  // The library is only asked to tell. What is kept out of a recording is `SecureSurface`'s business.
  if (inFront) ScreenGuard.initSettings({ enableCapture: true, enableRecord: true }).catch(() => {});
}

onRecording((active) => {
  recording = active;
});
listen(isActive());
onActiveChange(listen);
