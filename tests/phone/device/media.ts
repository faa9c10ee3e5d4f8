// Sound, camera, pictures and calls: enough for their screens to open and their main paths to run.
import { Component, createElement, type RefObject } from 'react';
import { DeviceEventEmitter, NativeModules, View } from 'react-native';
import { ask, device, expo, grants, held, may, nativeModule, nothing, onWindowMove } from './device';

let mixes = false;
let playsBehind = false;

/** Android gives an app this many tracks. Each player with a sound takes one, and who gets none plays unheard. */
const TRACKS = 40;
const withTrack = new Set<object>();
/** Each has the phone's media buttons listen to it, until it is released. */
const living = new Set<object>();
const listed = new Set<Player>();

interface Playing {
  playing: boolean;
  isBuffering?: boolean;
  error?: string;
}

class Player extends expo.SharedObject<{ playbackStatusUpdate(status: object): void }> {
  playing = false;
  private isReleased = false;
  /** By the phone, which takes up again whatever it has paused itself, even if the app has asked for silence since. */
  private isHeld = false;
  private isStalled = false;

  constructor(sound?: unknown) {
    super();
    listed.add(this);
    living.add(this);
    this.replace(sound);
  }

  hold() {
    this.isHeld ||= this.playing;
    if (this.playing) this.pause();
  }

  takeUp() {
    if (this.isHeld) this.play();
    this.isHeld = false;
  }

  play() {
    this.checkLife();
    if (device.offline) {
      this.tell({ playing: false, error: 'Source error' });
      return;
    }
    if (withTrack.has(this)) device.played.push({ interrupts: !mixes || device.silences });
    this.report(true);
  }

  pause() {
    this.checkLife();
    this.report(false);
  }

  replace(sound: unknown) {
    if (sound && withTrack.size < TRACKS) withTrack.add(this);
  }

  replaceAsync = nothing;
  /** What was told to play does so again, also after its end. */
  async seekTo() {
    if (this.playing && withTrack.has(this)) device.played.push({ interrupts: !mixes || device.silences });
  }
  setPlaybackRate() {}
  /** Only takes it off the library's list: it plays on until it is released. */
  remove() {
    listed.delete(this);
  }

  override release() {
    this.isReleased = true;
    withTrack.delete(this);
    living.delete(this);
  }

  private checkLife() {
    if (this.isReleased) throw new Error('Unable to find the native shared object.');
  }

  /** The sound has run out, or goes on. The library counts it as playing all the time. */
  stall(isBuffering: boolean) {
    if (isBuffering ? !this.playing : !this.isStalled) return;
    this.isStalled = isBuffering;
    this.playing = !isBuffering;
    this.tell({ playing: true, isBuffering });
  }

  private report(playing: boolean) {
    this.playing = playing;
    this.tell({ playing });
  }

  private tell(status: Playing) {
    this.emit('playbackStatusUpdate', { isBuffering: false, currentTime: 0, duration: 5.6, ...status });
  }
}

export const recorders = new Set<Recorder>();

class Recorder extends expo.SharedObject<{ recordingStatusUpdate(status: object): void }> {
  uri: string | null = null;
  private isPrepared = false;
  private startedAt = 0;
  private isPaused = false;
  private isFinishing = false;
  isBroken = false;
  /** Whether the music of other apps is heard in it. */
  hasMusic = false;

  constructor() {
    super();
    recorders.add(this);
  }

  async prepareToRecordAsync() {
    if (!may('RECORD_AUDIO')) throw new Error('Missing permission to record.');
    if (this.isPrepared) throw new Error('AudioRecorder has already been prepared.');
    this.isPrepared = true;
    this.uri = await newFile('m4a', 'server/demo/pictures/clips/hum.m4a');
  }

  record() {
    this.hasMusic = !device.hushed;
    this.startedAt = Date.now();
  }

  pause() {
    if (this.isBroken || this.isFinishing) throw new Error('pause called in an invalid state: 2');
    this.isPaused = true;
  }

  /** Also tells its listeners, a moment later, and knows no duration any more. */
  async stop() {
    this.isFinishing = true;
    await nothing();
    this.isFinishing = false;
    this.isPaused = false;
    const hasError = (this.isPrepared && !this.startedAt) || this.isBroken;
    this.isPrepared = false;
    this.isBroken = false;
    this.startedAt = 0;
    const url = hasError ? null : this.uri;
    const error = hasError ? 'stop called in an invalid state: 2' : null;
    setTimeout(() => this.emit('recordingStatusUpdate', { isFinished: true, hasError, error, url }));
    return url ? { url } : {};
  }

  /** The system gives up a recording. The library passes that on, and takes the recorder for running as before. */
  breakOff() {
    this.isBroken = true;
    const error = 'An unknown recording error occurred';
    this.emit('recordingStatusUpdate', { isFinished: true, hasError: true, error, url: null });
  }

  getStatus = () => ({
    canRecord: this.isPrepared,
    isRecording: this.startedAt > 0 && !this.isPaused,
    durationMillis: this.startedAt && Date.now() - this.startedAt,
  });
}

onWindowMove.add((inFront) => {
  for (const recorder of recorders) if (!inFront && recorder.getStatus().isRecording) recorder.pause();
});

export const hasMediaButtons = () => living.size > 0;

export const isSounding = () => [...listed].some(({ playing }) => playing);

/** The network is too slow for whatever plays, or has caught up. */
export function stall(begins: boolean) {
  for (const player of listed) player.stall(begins);
}

/** A call has the sound for a while. Then it goes back to who had it before, if they still want it. */
export function interrupt(begins: boolean) {
  if (device.silences) DeviceEventEmitter.emit('zembPlayedOver note', begins ? -2 : 1);
}
onWindowMove.add((inFront) => {
  if (playsBehind) return;
  for (const player of listed) inFront ? player.takeUp() : player.hold();
});

expo.modules.ExpoAudio = {
  AudioPlayer: Player,
  AudioRecorder: Recorder,
  async setAudioModeAsync(mode: { interruptionMode?: string; shouldPlayInBackground?: boolean }) {
    mixes = mode.interruptionMode === 'mixWithOthers';
    playsBehind = mode.shouldPlayInBackground === true;
    device.loud = device.inCall;
  },
  getRecordingPermissionsAsync: held('RECORD_AUDIO'),
  requestRecordingPermissionsAsync: grants('RECORD_AUDIO'),
};
expo.modules.ExpoVideo = { VideoPlayer: Player, VideoThumbnail: Recorder };

/** Puts a small real file among the phone's own, as the camera, the picker or the recorder would. */
async function newFile(ending: string, content: string, folder = '') {
  const { Directory, File, Paths } = await import('expo-file-system');
  const place = new Directory(Paths.cache, folder);
  place.create({ intermediates: true, idempotent: true });
  const file = new File(place, `made-${Math.random()}.${ending}`);
  file.write(jest.requireActual<typeof import('node:fs')>('node:fs').readFileSync(content));
  return file.uri;
}

export async function newPhoto() {
  const uri = await newFile('jpg', 'assets/cover.jpg');
  return { uri, width: 800, height: 600, type: 'image', mimeType: 'image/jpeg' };
}

const takePhoto = async () => {
  if (!may('CAMERA')) throw new Error('Missing camera permission.');
  if (device.system < 29 && !(await ask('WRITE_EXTERNAL_STORAGE')).granted)
    throw Object.assign(new Error('User rejected permissions'), { code: 'ERR_USER_REJECTED_PERMISSIONS' });
  if (device.endsBehind) {
    // The camera writes to a file that the library removes only once it has the answer.
    await newFile('jpeg', 'assets/cover.jpg', 'ImagePicker');
    return new Promise(() => {});
  }
  return { canceled: false, assets: [await newPhoto()] };
};

/** The picker copies a file as it is only at full quality. Else it writes the first picture of it, under the old name. */
const choose = async ({
  quality = 1,
  selectionLimit = 0,
  allowsMultipleSelection = false,
  allowsEditing = false,
}) => {
  const streamed = device.library.find((path) => path.endsWith('.webm'));
  // The system's cropper reads fewer kinds than the picker offers.
  if (allowsEditing && device.library[0].endsWith('.avif'))
    throw new Error('Failed to parse PhotoPicker result');
  // Every video has to name its length.
  if (streamed) throw new Error(`Failed to extract metadata from video file 'file:///${streamed}'`);
  if (device.room < 10 ** 8) {
    await newFile('mp4', 'assets/cover.jpg', 'ImagePicker');
    device.room = 0;
    throw new Error('write failed: ENOSPC (No space left on device)');
  }
  const limit = allowsMultipleSelection ? selectionLimit || Number.POSITIVE_INFINITY : 1;
  const assets = device.library.slice(0, limit).map(async (path) => {
    const ending = path.split('.').at(-1)!;
    const uri = await newFile(ending, quality === 1 ? path : 'assets/cover.jpg');
    const type = ending === 'mp4' ? 'video' : 'image';
    const mimeType = `${type}/${ending.replace('jpg', 'jpeg')}`;
    return { uri, mimeType, type, width: 800, height: 600, fileName: path.split('/').at(-1) };
  });
  const chosen = await Promise.all(assets);
  await device.copied;
  if (device.endsBehind) {
    device.choice = chosen;
    return new Promise(() => {});
  }
  return { canceled: chosen.length === 0, assets: chosen };
};
const cameraRights = {
  getCameraPermissionsAsync: held('CAMERA'),
  requestCameraPermissionsAsync: grants('CAMERA'),
};

expo.modules.ExponentImagePicker = {
  ...cameraRights,
  launchImageLibraryAsync: choose,
  launchCameraAsync: takePhoto,
  getPendingResultAsync: async () => null,
};
expo.modules.ExpoCamera = cameraRights;

interface LensProps {
  facing: string;
  onCameraReady(): void;
  onMountError(event: { nativeEvent: { message: string } }): void;
}

/**
 * There is one camera for all views. A new view takes it as soon as React begins to draw it, and the end of any view
 * takes it from whoever has it: so a view that replaces another is left without.
 */
class Lens extends Component<LensProps> {
  constructor(props: LensProps) {
    super(props);
    this.open();
  }

  override componentDidUpdate({ facing }: LensProps) {
    if (facing !== this.props.facing) this.open();
  }

  override componentWillUnmount() {
    device.lens = undefined;
  }

  async takePicture() {
    const isWritten = device.lens === this && device.room > 0;
    if (!isWritten)
      throw Object.assign(new Error('Failed to capture image'), { code: 'ERR_IMAGE_CAPTURE_FAILED' });
    return newPhoto();
  }

  private open() {
    device.lens = this;
    setTimeout(() => {
      if (!may('CAMERA'))
        this.props.onMountError({ nativeEvent: { message: 'Camera could not be started' } });
      else if (device.lens === this) this.props.onCameraReady();
    }, 100);
  }

  override render() {
    return createElement(View);
  }
}
jest.doMock('expo-camera/build/ExpoCamera', () => ({ __esModule: true, default: Lens }));
expo.modules.ExpoVideoThumbnails = { getThumbnail: newPhoto };

/** Photos of 50 MB each that lie open in the memory. */
export const openPhotos = new Set<object>();
const opened = <Photo extends object>(photo: Photo) => {
  const held = { ...photo, release: () => openPhotos.delete(held) };
  openPhotos.add(held);
  return held;
};

NativeModules.ZembDevice.shrink = async () =>
  device.hasLargePhotos ? newFile('photo', 'assets/cover.jpg') : null;

jest.doMock('expo-image-manipulator', () => {
  const manipulate = (photo: unknown) => {
    const size = { width: 800, height: 600 };
    const saveAsync = async ({ format }: { format: string }) => ({
      ...size,
      uri: await newFile(format.replace('jpeg', 'jpg'), 'assets/cover.jpg'),
    });
    const context: object = opened({
      ...Object.fromEntries(['resize', 'crop', 'rotate', 'flip'].map((step) => [step, () => context])),
      async renderAsync() {
        if (device.hasLargePhotos && /jpg$/.test(String(photo))) throw new Error('Could not load the image');
        return opened({ ...size, saveAsync });
      },
    });
    return context;
  };
  return {
    SaveFormat: { JPEG: 'jpeg', PNG: 'png', WEBP: 'webp' },
    FlipType: {},
    ImageManipulator: { manipulate },
  };
});

NativeModules.RNViewShot = nativeModule();
jest.doMock('react-native-view-shot', () => ({
  ...jest.requireActual('react-native-view-shot'),
  /** Android draws the view once more, which it cannot do with pictures that only the graphics chip holds. */
  async captureRef({ current }: RefObject<unknown>) {
    const { screen } = await import('@testing-library/react-native');
    const [view] = screen.UNSAFE_root.findAll(({ instance }) => instance === current);
    const pictures = view.findAll(({ type }) => /ExpoImage$/.test(String(type)));
    if (pictures.length > 0) throw new Error("Software rendering doesn't support hardware bitmaps");
    return newFile('png', 'assets/icon.png');
  },
}));
NativeModules.Compressor = nativeModule({
  /** Always a new file, never the one that was given. Nobody touches the phone meanwhile. */
  compress: () => (device.lit ? newFile('mp4', 'server/demo/pictures/clips/hum.m4a') : new Promise(() => {})),
  getVideoMetaData: async () => ({ duration: 4 }),
});
NativeModules.InCallManager = nativeModule({
  start: () => {
    // It looks for a headset only now, and only with the right to it, which older systems do not ask for.
    device.headset = device.system < 31 || may('BLUETOOTH_CONNECT');
    device.lit = true;
  },
  // Both take their turn on the main thread.
  stop: () => void setTimeout(() => Object.assign(device, { lit: false })),
  abandonAudioFocusJS: () => new Promise((resolve) => setTimeout(resolve)),
});

const PARAMETERS = { codecs: [], headerExtensions: [], rtcp: {}, encodings: [] };
/** What each line to another phone has: its sender and its receiver, with a voice from the start. */
const lineOf = (peerConnectionId: number) => {
  const end = { peerConnectionId, rtpParameters: PARAMETERS };
  const track = { id: 'voice', kind: 'audio', peerConnectionId, enabled: true, remote: true };
  const sender = { ...end, id: 'sender' };
  return { peerConnectionId, sender, receiver: { ...end, id: 'receiver', track } };
};

/** The voices that have come, by line, and whether they are heard. No other can be switched off. */
export const voices = new Map<number, boolean>();

NativeModules.WebRTCModule = nativeModule({
  getUserMedia: (_wanted: object, _given: unknown, refuse: (type: string, message: string) => void) =>
    refuse('NotFoundError', 'This phone has no microphone.'),
  peerConnectionInit: () => true,
  peerConnectionAddTrack(pcId: number) {
    const transceiver = lineOf(pcId);
    return { transceiverOrder: 0, transceiver, sender: transceiver.sender };
  },
  async peerConnectionSetRemoteDescription(pcId: number, sdpInfo: object) {
    voices.set(pcId, true);
    const streams = [{ streamId: 'theirs', streamReactTag: 'theirs' }];
    const { receiver, ...transceiver } = lineOf(pcId);
    DeviceEventEmitter.emit('peerConnectionOnTrack', { pcId, streams, receiver, transceiver });
    return { sdpInfo, transceiversInfo: [] };
  },
  mediaStreamTrackSetEnabled(pcId: number, _id: string, enabled: boolean) {
    if (voices.has(pcId)) voices.set(pcId, enabled);
  },
});

const cover = (): Buffer =>
  jest.requireActual<typeof import('node:fs')>('node:fs').readFileSync('assets/cover.jpg');

/** Whatever is drawn comes out as the same photo. */
const drawn: Record<string | symbol, unknown> = {
  width: () => 800,
  height: () => 600,
  encodeToBytes: () => new Uint8Array(cover()),
  encodeToBase64: () => cover().toString('base64'),
  [Symbol.toPrimitive]: () => 0,
};

/** Takes every call and gives more of itself. */
const blank: object = new Proxy(() => {}, {
  get: (_held, name) => (name === 'then' ? undefined : (drawn[name] ?? blank)),
  apply: () => blank,
});

const Canvas = ({ style }: { style?: object }) => createElement(View, { style });

// Skia is native through and through: here its canvas is an empty view.
jest.doMock('@shopify/react-native-skia', () => {
  const given: Record<string | symbol, unknown> = { __esModule: true, Canvas, SkiaPictureView: Canvas };
  return new Proxy(given, { get: (_held, name) => (name in given || name === 'then' ? given[name] : blank) });
});
