import { AudioModule, RecordingPresets, requestRecordingPermissionsAsync } from 'expo-audio';
import { DeviceEventEmitter, NativeModules } from 'react-native';
import { files } from '../storage/files';
import { isFull, NO_ROOM } from '../storage/noRoom';
import type { Recorder, RecorderEvents } from './recorderTypes';

const { android, ios, web, ...preset } = RecordingPresets.HIGH_QUALITY;

/** This source sends the microphone through the phone's own noise suppression and gain control. */
const OPTIONS = {
  ...preset,
  ...android,
  numberOfChannels: 1,
  sampleRate: 44_100,
  audioSource: 'voice_communication',
};

const IN_CALL = 'A call has the microphone. Record once it is over.';

export async function askForMicrophone(): Promise<boolean> {
  return (await requestRecordingPermissionsAsync()).granted;
}

/** The recorder leaves other apps' music playing. False during a call, which would leave it nothing to hear. */
const hushOthers = (wanted: boolean): boolean => NativeModules.ZembDevice.hushOthers(wanted);

export function createRecorder({ onFinished, onFailed }: RecorderEvents): Recorder {
  const recorder = new AudioModule.AudioRecorder(OPTIONS);
  /**
   * The library pauses what runs as the app is left, which ends the app if that is just being finished. What is paused
   * already it leaves alone.
   */
  function finish() {
    try {
      if (recorder.getStatus().isRecording) recorder.pause();
    } catch {
      // It has broken off, of which its end will tell.
    }
    return recorder.stop();
  }
  const reports = recorder.addListener('recordingStatusUpdate', ({ isFinished, hasError, url }) => {
    hushOthers(false);
    if (hasError) {
      // One that broke off counts as running until it is stopped: it could not begin anew, and the library would pause it
      // as the app is left, which ends the app.
      if (recorder.getStatus().canRecord) recorder.stop().catch(() => {});
      // What the library says of it is for developers.
      isFull().then((full) => onFailed(full ? NO_ROOM : null));
    } else if (isFinished && url) onFinished(url);
  });
  // The phone rings: neither that nor the call belongs to what was being said.
  const interruptions = DeviceEventEmitter.addListener('zembSpokenOver', () => {
    if (recorder.getStatus().isRecording) finish().catch(() => {});
  });
  return {
    prepare: () => recorder.prepareToRecordAsync(),
    record(limitSeconds) {
      try {
        // First, or each take would begin with a moment of music.
        if (!hushOthers(true)) throw new Error(IN_CALL);
        recorder.record({ forDuration: limitSeconds });
      } catch (taken) {
        // By a call or another app. The recorder stays prepared, and could not be so again.
        recorder.stop().catch(() => {});
        throw taken;
      }
    },
    async stop() {
      // Names no file that could not be finished.
      const { url = null } = (await finish()) as unknown as { url?: string };
      if (!url && (await isFull())) throw new Error(NO_ROOM);
      return url;
    },
    recordedMs: () => recorder.getStatus().durationMillis,
    release() {
      reports.remove();
      interruptions.remove();
      hushOthers(false);
      recorder.release();
    },
  };
}

/** The take as it is sent. The phone has cleaned the voice while recording, so the file only has to be there. */
export async function polishVoice(uri: string): Promise<string> {
  if (!files.exists(uri)) throw new Error('Could not prepare this recording.');
  return uri;
}
