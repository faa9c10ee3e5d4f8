// The native side of the phone, which tests can look at and set. Everything in JavaScript above it is the real thing.
import type { EventEmitter, SharedObject } from 'expo';
import { AppState, DeviceEventEmitter } from 'react-native';

export interface Shown {
  id: string;
  title: string;
  body: string;
  rings?: boolean;
}

const asNew = () => ({
  /** Android 16. */
  system: 36,
  secureStore: new Map<string, string>(),
  /** Whether the system has lost the key under which the secure store has kept everything so far. */
  refusesKey: false,
  cookies: new Map<string, string>(),
  /** Each call that was answered, as "GET /api/feed 200". */
  calls: [] as string[],
  offline: false,
  /** Answers to the paths that match break off before their end. */
  breaksOff: undefined as RegExp | undefined,
  /** The same without a word: whoever is asked for them waits for ever. */
  stalls: undefined as RegExp | undefined,
  /** The bytes that an answer may have, where it is gathered in memory. */
  memory: 10 ** 8,
  /** The height of scroll views: a long list draws all its rows at 20,000. */
  height: 844,
  /** The bytes that are free on its disk. */
  room: 10 ** 9,
  clipboard: '',
  inCall: false,
  /** Whether the music of other apps rests. */
  hushed: false,
  /** The same for as long as the app plays a sound alone. */
  silences: false,
  /** Whether a phone call is heard by everybody around. */
  loud: false,
  /** Whether a call goes to the Bluetooth headset. */
  headset: false,
  /** What is chosen in the photo library, by its paths in the project. */
  library: ['assets/cover.jpg'],
  /** Ends once these are copied. */
  copied: undefined as Promise<unknown> | undefined,
  /** Whether these have 200 megapixels each, which no library can open. */
  hasLargePhotos: false,
  /** Whether the system ends the app behind the camera and the picker: the answer then comes to nobody. */
  endsBehind: false,
  /** What the window has kept of such an answer. */
  choice: [] as { uri: string; mimeType: string }[],
  /** The files that were offered to other apps. */
  offered: [] as { name: string; bytes: number }[],
  /** What another app has shared. */
  shared: [] as object[],
  /** The words that came with it. */
  sharedText: null as string | null,
  /** Whether the service runs that keeps the code running without a window. */
  standing: false,
  /** Whether the app has a window. Its code can run on without one. */
  isOpen: true,
  /** Whether that window keeps the screen on. */
  lit: false,
  /** Whether the app lies on its side. */
  onItsSide: false,
  /** Whether the app's own window is kept out of screenshots. */
  secured: false,
  /** Whether the screen is being recorded. */
  recorded: false,
  /** The windows over it, the latest last. Each keeps the protection that the app's window had when it opened. */
  windows: [] as { secured: boolean }[],
  /** Each question for a right that the person saw, by its name in the manifest. */
  asked: [] as string[],
  /** Those that are refused whenever they are asked for; all others are given. */
  refused: [] as string[],
  /** The channels of notifications that the person has switched off. */
  channelsOff: [] as string[],
  hasPlayServices: true,
  /** Whether the phone's location is switched on. */
  locates: true,
  /** The camera view that has the lens. */
  lens: undefined as object | undefined,
  /** Whether the app may install packages. */
  installs: false,
  /** The system's screens that were opened, by their actions. */
  activities: [] as string[],
  /** What stands in the system's shade: `tap` of ./notifications taps one. */
  notifications: [] as Shown[],
  /** Each sound that was started, and whether other apps' music had to pause for it. */
  played: [] as { interrupts: boolean }[],
});

export const device = {
  ...asNew(),
  openCalls: 0,
  isOver: false,
  /** How often React has drawn. */
  drawings: 0,
};

// React tells its developer's tools of each time.
Object.assign((globalThis as unknown as Record<string, object>).__REACT_DEVTOOLS_GLOBAL_HOOK__, {
  isDisabled: false,
  supportsFiber: true,
  inject: () => 1,
  onCommitFiberRoot() {
    device.drawings += 1;
  },
});

export const resetDevice = () => Object.assign(device, asNew());

/** Where Expo's libraries find their native halves. */
export const expo = (globalThis as unknown as { expo: unknown }).expo as {
  modules: Record<string, object | undefined>;
  EventEmitter: typeof EventEmitter;
  SharedObject: typeof SharedObject;
};

// The preset runs all apps in the one that is for trying them.
jest.doMock('expo/src/environment/ExpoGo', () => ({ isRunningInExpoGo: () => false }));

export const nothing = async () => {};

/** What the person has answered so far. After the second refusal the system asks no more. */
export function answerTo(right: string) {
  const times = device.asked.filter((each) => each === right).length;
  const granted = times > 0 && !device.refused.includes(right);
  return {
    granted,
    status: granted ? 'granted' : times > 0 ? 'denied' : 'undetermined',
    canAskAgain: granted || times < 2,
    expires: 'never',
  };
}

export const may = (right: string) => answerTo(right).granted;

/** The system's question lies over the app, which is told so, and that it is back, before the answer. */
export async function ask(right: string) {
  const { granted, canAskAgain } = answerTo(right);
  if (!granted && canAskAgain) {
    device.asked.push(right);
    await comeToFront(false);
    await comeToFront(true);
  }
  return answerTo(right);
}

export const held = (right: string) => async () => answerTo(right);
export const grants = (right: string) => () => ask(right);

/** What the libraries do by themselves when the window goes or comes, before the app's code hears of it. */
export const onWindowMove = new Set<(inFront: boolean) => void>();

export async function comeToFront(inFront: boolean) {
  for (const move of onWindowMove) move(inFront);
  AppState.currentState = inFront ? 'active' : 'background';
  DeviceEventEmitter.emit('app-change', AppState.currentState);
}

/** The notification shade takes the focus, and the app stays in front. */
export const pullShade = (down: boolean) => DeviceEventEmitter.emit(down ? 'app-blur' : 'app-focus');

/** A native module of React Native's own kind: what is not given here is accepted and does nothing. */
export const nativeModule = (given: object = {}) =>
  new Proxy({ getConstants: () => ({}), ...given } as Record<string | symbol, unknown>, {
    get: (held, name) => (name in held || name === 'then' ? held[name] : nothing),
  });
