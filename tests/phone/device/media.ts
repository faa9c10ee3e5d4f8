// Sound, camera, pictures and calls: enough for their screens to open and their main paths to run.
import { createElement } from 'react';
import { NativeModules, View } from 'react-native';
import { device, expo, grants, held, nativeModule, nothing } from './device';

const BLUETOOTH = 'android.permission.BLUETOOTH_CONNECT';
let mixes = false;

class Player extends expo.SharedObject<{ playbackStatusUpdate(status: { playing: boolean }): void }> {
  playing = false;
  currentTime = 0;
  duration = 0;

  play() {
    device.played.push({ interrupts: !mixes });
    this.report(true);
  }

  pause() {
    this.report(false);
  }

  replace() {}
  replaceAsync = nothing;
  seekTo = nothing;
  setPlaybackRate() {}
  remove() {}

  private report(playing: boolean) {
    this.playing = playing;
    this.emit('playbackStatusUpdate', { playing });
  }
}

class Recorder extends expo.SharedObject<{ recordingStatusUpdate(status: object): void }> {
  uri: string | null = null;
  private isPrepared = false;
  private startedAt = 0;

  async prepareToRecordAsync() {
    if (this.isPrepared) throw new Error('AudioRecorder has already been prepared.');
    this.isPrepared = true;
    this.uri = await newFile('m4a', 'server/demo/pictures/clips/hum.m4a');
  }

  record() {
    this.startedAt = Date.now();
  }

  /** Also tells its listeners, a moment later, and knows no duration any more. */
  async stop() {
    const hasError = this.isPrepared && !this.startedAt;
    this.isPrepared = false;
    this.startedAt = 0;
    const url = hasError ? null : this.uri;
    const error = hasError ? 'stop called in an invalid state: 2' : null;
    setTimeout(() => this.emit('recordingStatusUpdate', { isFinished: true, hasError, error, url }));
  }

  getStatus = () => ({
    canRecord: this.isPrepared,
    isRecording: this.startedAt > 0,
    durationMillis: this.startedAt && Date.now() - this.startedAt,
  });
}

expo.modules.ExpoAudio = {
  AudioPlayer: Player,
  AudioRecorder: Recorder,
  async setAudioModeAsync({ interruptionMode }: { interruptionMode?: string }) {
    mixes = interruptionMode === 'mixWithOthers';
  },
  getRecordingPermissionsAsync: held('microphone'),
  requestRecordingPermissionsAsync: grants('microphone'),
};
expo.modules.ExpoVideo = { VideoPlayer: Player, VideoThumbnail: Recorder };

/** Puts a small real file among the phone's own, as the camera, the picker or the recorder would. */
async function newFile(ending: string, content: string) {
  const { File, Paths } = await import('expo-file-system');
  const file = new File(Paths.cache, `made-${Math.random()}.${ending}`);
  file.write(jest.requireActual<typeof import('node:fs')>('node:fs').readFileSync(content));
  return file.uri;
}

export async function newPhoto() {
  const uri = await newFile('jpg', 'assets/cover.jpg');
  return { uri, width: 800, height: 600, type: 'image', mimeType: 'image/jpeg' };
}

const pick = async () => ({ canceled: false, assets: [await newPhoto()] });

/** The picker copies a file as it is only at full quality. Else it writes the first picture of it, under the old name. */
const choose = async ({ quality = 1, selectionLimit = 0, allowsMultipleSelection = false }) => {
  const limit = allowsMultipleSelection ? selectionLimit || Number.POSITIVE_INFINITY : 1;
  const assets = device.library.slice(0, limit).map(async (path) => {
    const ending = path.split('.').at(-1)!;
    const uri = await newFile(ending, quality === 1 ? path : 'assets/cover.jpg');
    const mimeType = `image/${ending.replace('jpg', 'jpeg')}`;
    return { uri, mimeType, type: 'image', width: 800, height: 600, fileName: path.split('/').at(-1) };
  });
  return { canceled: assets.length === 0, assets: await Promise.all(assets) };
};
const cameraRights = {
  getCameraPermissionsAsync: held('camera'),
  requestCameraPermissionsAsync: grants('camera'),
};

expo.modules.ExponentImagePicker = {
  ...cameraRights,
  getMediaLibraryPermissionsAsync: held('photos'),
  requestMediaLibraryPermissionsAsync: grants('photos'),
  launchImageLibraryAsync: choose,
  launchCameraAsync: pick,
  getPendingResultAsync: async () => null,
};
expo.modules.ExpoCamera = {
  ...cameraRights,
  getMicrophonePermissionsAsync: held('microphone'),
  requestMicrophonePermissionsAsync: grants('microphone'),
};
expo.modules.ExpoVideoThumbnails = { getThumbnail: newPhoto };

jest.doMock('expo-image-manipulator', () => {
  const manipulate = () => {
    const size = { width: 800, height: 600 };
    const saveAsync = async ({ format }: { format: string }) => ({
      ...size,
      uri: await newFile(format.replace('jpeg', 'jpg'), 'assets/cover.jpg'),
    });
    const context = {
      ...Object.fromEntries(['resize', 'crop', 'rotate', 'flip'].map((step) => [step, () => context])),
      renderAsync: async () => ({ ...size, saveAsync, release() {} }),
      release() {},
    } as object;
    return context;
  };
  return {
    SaveFormat: { JPEG: 'jpeg', PNG: 'png', WEBP: 'webp' },
    FlipType: {},
    ImageManipulator: { manipulate },
  };
});

NativeModules.RNViewShot = nativeModule({ captureRef: async () => (await newPhoto()).uri });
NativeModules.Compressor = nativeModule({ compress: async (uri: string) => uri });
NativeModules.InCallManager = nativeModule({
  start: () => {
    // It looks for a headset only now, and only with the right to it.
    device.headset = device.asked.includes(BLUETOOTH) && !device.refused.includes(BLUETOOTH);
  },
});
NativeModules.WebRTCModule = nativeModule({
  getUserMedia: (_wanted: object, _given: unknown, refuse: (type: string, message: string) => void) =>
    refuse('NotFoundError', 'This phone has no microphone.'),
});

/** Takes every call and gives more of itself. */
const blank: object = new Proxy(() => {}, {
  get: (_held, name) => (name === 'then' ? undefined : name === Symbol.toPrimitive ? () => 0 : blank),
  apply: () => blank,
});

const Canvas = ({ style }: { style?: object }) => createElement(View, { style });

// Skia is native through and through: here its canvas is an empty view, and its drawings draw nothing.
jest.doMock('@shopify/react-native-skia', () => {
  const given: Record<string | symbol, unknown> = { __esModule: true, Canvas, SkiaPictureView: Canvas };
  return new Proxy(given, { get: (_held, name) => (name in given || name === 'then' ? given[name] : blank) });
});
