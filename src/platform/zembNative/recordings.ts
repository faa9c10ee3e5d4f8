import { DeviceEventEmitter, NativeModules } from 'react-native';

/** Whether the app can be seen in a recording of the screen that runs. Android tells since version 15. */
export const isRecording = (): boolean => NativeModules.ZembDevice.isRecorded();

export const onRecording = (listener: (active: boolean) => void): { remove(): void } =>
  DeviceEventEmitter.addListener('zembRecording', () => listener(isRecording()));
