// Storage, rights and the services of the system.
import { createHash, randomFillSync, randomUUID } from 'node:crypto';
import { existsSync } from 'node:fs';
import { OrientationLock } from 'expo-screen-orientation/build/ScreenOrientation.types';
import { createElement, useState } from 'react';
import { AppRegistry, AppState, DeviceEventEmitter, NativeModules, Platform } from 'react-native';
import { ask, device, expo, held, may, nativeModule, nothing } from './device';
import { fetchBlob } from './network';

// `doMock` is not hoisted, so this has to run before anything loads `expo-constants`. The app
// keeps its real configuration except for the origin, which leads it to the test's server.
jest.doMock('expo-constants', () => {
  const real = jest.requireActual('expo-constants');
  const config = require('../../../app.config').default;
  const expoConfig = { ...config, extra: { ...config.extra, origin: outside.server.origin } };
  return { ...real, __esModule: true, default: { ...real.default, expoConfig } };
});

// Jest's views lack it, and are never laid out.
Object.assign(require('@react-native/jest-preset/jest/MockNativeMethods').default, {
  getBoundingClientRect: () => ({ x: 0, y: 0, top: 0, bottom: 0, left: 0, right: 0, width: 0, height: 0 }),
});

// A getter, so that a test which changes `device.system` midway is heard at the next read.
Object.defineProperty(Platform, 'Version', { get: () => device.system });

AppState.currentState = 'active';
// Changes of state travel as `app-change` events. Sending one does not set `currentState`; whoever
// plays the system must do both.
AppState.addEventListener = (name, listener) => DeviceEventEmitter.addListener(`app-${name}`, listener);

interface Under {
  keychainService?: string;
}
/**
 * Service `a` and key `b` give `a-b`; without a service the key stands alone.
 */
const placeOf = (key: string, { keychainService }: Under) => [keychainService, key].filter(Boolean).join('-');
/**
 * Only values kept without a service of their own are refused.
 */
function unlock({ keychainService }: Under) {
  if (device.refusesKey && !keychainService) throw new Error('Could not decrypt the value: invalid key blob');
}
/**
 * A missing value is null even while the key is refused, because nothing has to be decrypted for
 * it.
 */
function read(key: string, under: Under) {
  const value = device.secureStore.get(placeOf(key, under));
  if (value !== undefined) unlock(under);
  return value ?? null;
}
/**
 * Unlocking comes first, so a refused write leaves the old value in place.
 */
function write(value: string, key: string, under: Under) {
  unlock(under);
  device.secureStore.set(placeOf(key, under), value);
}
expo.modules.ExpoSecureStore = {
  getValueWithKeySync: read,
  setValueWithKeySync: write,
  getValueWithKeyAsync: async (key: string, under: Under) => read(key, under),
  setValueWithKeyAsync: async (value: string, key: string, under: Under) => write(value, key, under),
  // Also while a value is only in memory, for want of room, which none of the others tells.
  async deleteValueWithKeyAsync(key: string, under: Under) {
    // The value is gone before the error is thrown: a failed deletion has still deleted what was
    // stored.
    device.secureStore.delete(placeOf(key, under));
    if (device.room === 0) throw new Error('Could not delete the item from SecureStore');
  },
};

/**
 * Makes the function for one direction. Without an open activity it rejects and leaves the earlier
 * setting.
 */
const secure = (secured: boolean) => async () => {
  if (!device.isOpen) throw new Error('The current activity is no longer available');
  device.secured = secured;
};
expo.modules.ExpoScreenCapture = {
  preventScreenCapture: secure(true),
  allowScreenCapture: secure(false),
  // Since Android 14 nobody is asked.
  requestPermissionsAsync: async () => device.system < 34 && ask('READ_MEDIA_IMAGES'),
};

jest.doMock('react-native/Libraries/Modal/Modal', () => {
  const { default: Preset } = jest.requireActual('@react-native/jest-preset/jest/mocks/Modal');
  return {
    __esModule: true,
    default: class Modal extends Preset {
      /**
       * Each dialog has a window of its own, which takes over the app's protection when it mounts.
       * A later change of `device.secured` does not reach it.
       */
      window = { secured: false };
      componentDidMount() {
        this.window.secured = device.secured;
        device.windows.push(this.window);
      }
      componentWillUnmount() {
        // Compared by identity, so that of several equal windows only this one goes.
        device.windows = device.windows.filter((window) => window !== this.window);
      }
    },
  };
});

const NATIVE_SCREEN = 'react-native-screens/lib/commonjs/fabric/ScreenNativeComponent';
function Screen(props: { stackPresentation: string }) {
  // State keeps the presentation of the first render, so a later change from `push` to
  // `transparentModal` can be noticed.
  const [shownAs] = useState(props.stackPresentation);
  // The library would add it once more, along with the screen that now shines through.
  if (shownAs === 'push' && props.stackPresentation === 'transparentModal') {
    throw new Error('Fragment already added');
  }
  // Needs the actual module, since the plain name leads back to this very component.
  return createElement(jest.requireActual(NATIVE_SCREEN).default, props);
}
jest.doMock(NATIVE_SCREEN, () => ({ __esModule: true, default: Screen }));

// Jest's preset prefers the mocks that these packages bring, which answer nothing.
Object.assign(require('expo-crypto/mocks/ExpoCrypto'), {
  // These use Node's own crypto, so ids differ and digests are real ones.
  randomUUID: () => randomUUID(),
  // Fills the array it is given and returns the same one.
  getRandomValues: (bytes: Uint8Array) => randomFillSync(bytes),
  // Node is given the name without its hyphen: `SHA-256` becomes `SHA256`. The result goes into
  // the caller's array, which must have room for the whole digest.
  digest: (algorithm: string, output: Uint8Array, content: Uint8Array) =>
    output.set(createHash(algorithm.replace('-', '')).update(content).digest()),
  digestStringAsync: async (algorithm: string, text: string, { encoding }: { encoding: 'hex' | 'base64' }) =>
    createHash(algorithm.replace('-', '')).update(text).digest(encoding),
});
Object.assign(require('expo-clipboard/mocks/ExpoClipboard'), {
  /** The system hides it from an app that is not in front. */
  getStringAsync: async () => (AppState.currentState === 'active' ? device.clipboard : ''),
  // `Object.assign` returns the device, so the answer is always true.
  setStringAsync: async (clipboard: string) => !!Object.assign(device, { clipboard }),
});

/**
 * `android.permission.CAMERA` is asked for as `CAMERA`. A refusal is `denied` while the app may
 * ask again, and `never_ask_again` after that.
 */
const askByName = async (name: string) => {
  const { granted, canAskAgain } = await ask(name.replace('android.permission.', ''));
  return granted ? 'granted' : canAskAgain ? 'denied' : 'never_ask_again';
};
NativeModules.PermissionsAndroid = nativeModule({
  requestPermission: askByName,
  async requestMultiplePermissions(names: string[]) {
    const answers: Record<string, string> = {};
    // One question after another, never at once; the answers keep the full names as their keys.
    for (const name of names) answers[name] = await askByName(name);
    return answers;
  },
});

const PLACE = {
  coords: { latitude: 24.71, longitude: 46.68, accuracy: 20, speed: 0 },
  timestamp: Date.now(),
};
Object.assign(require('expo-location/mocks/ExpoLocation'), {
  getForegroundPermissionsAsync: held('ACCESS_COARSE_LOCATION'),
  // Asks for both rights but answers with the coarse one, so refusing the exact place alone does
  // not count as a refusal.
  async requestForegroundPermissionsAsync() {
    await ask('ACCESS_FINE_LOCATION');
    return ask('ACCESS_COARSE_LOCATION');
  },
  async getLastKnownPositionAsync() {
    if (!may('ACCESS_COARSE_LOCATION')) throw new Error('Not authorized to use location services');
    return null;
  },
  // The right is checked before the switch. With location off the call fails in either case; the
  // option only decides whether the system's dialog opens first.
  async getCurrentPositionAsync({ mayShowUserSettingsDialog = true }) {
    if (!may('ACCESS_COARSE_LOCATION')) throw new Error('Not authorized to use location services');
    if (device.locates) return PLACE;
    if (mayShowUserSettingsDialog) device.activities.push('switch the location on');
    throw new Error('Current location is unavailable.');
  },
  async enableNetworkProviderAsync() {
    if (device.locates) return;
    device.activities.push('switch the location on');
    throw new Error('Location request failed due to unsatisfied device settings');
  },
  // Watching never brings a position; at most it opens the dialog.
  async watchPositionImplAsync(_id: number, { mayShowUserSettingsDialog = true }) {
    if (!device.locates && mayShowUserSettingsDialog) device.activities.push('switch the location on');
  },
});

expo.modules.ExpoLightSensor = { isAvailableAsync: async () => false };
/**
 * True from the start of another activity until the app is told that it is active again.
 */
let isElsewhere = false;
expo.modules.ExpoIntentLauncher = {
  /** One at a time, and answered only once the app is back. */
  startActivity: (action: string) =>
    new Promise((resolve, reject) => {
      if (isElsewhere) return reject(new Error('IntentLauncher activity is already started.'));
      device.activities.push(action);
      isElsewhere = true;
      // Changes to other states are passed over. The listener removes itself at the first return,
      // so a later one cannot answer for an activity that has ended.
      const back = AppState.addEventListener('change', (state) => {
        if (state !== 'active') return;
        back.remove();
        isElsewhere = false;
        resolve({ resultCode: 0 });
      });
    }),
};
jest.doMock('expo-device', () => ({
  ...jest.requireActual('expo-device'),
  isSideLoadingEnabledAsync: async () => device.installs,
}));
/**
 * The tags that want the screen lit. With `a` and `b` active, releasing `a` changes nothing and
 * releasing `b` puts the light out. The same tag twice counts once.
 */
const awake = new Set<string>();
expo.modules.ExpoKeepAwake = {
  async activate(tag: string) {
    // For all further ones the window is taken to be lit already.
    if (awake.size === 0) device.lit = true;
    awake.add(tag);
  },
  async deactivate(tag: string) {
    if (!device.isOpen) throw new Error('The current activity is no longer available');
    // `delete` is false for an unknown tag, so releasing one never touches the light.
    if (awake.delete(tag) && awake.size === 0) device.lit = false;
  },
};
expo.modules.ExpoScreenOrientation = {
  // Every lock other than `LANDSCAPE` counts as upright.
  lockAsync: async (lock: OrientationLock) =>
    void Object.assign(device, { onItsSide: lock === OrientationLock.LANDSCAPE }),
};
expo.modules.ExpoSharing = {
  async shareAsync(uri: string) {
    if (!uri.startsWith('file:')) throw new Error('Only local file URLs are supported.');
    // No sheet opens behind another app, and the library waits for its end.
    if (AppState.currentState !== 'active') return new Promise(() => {});
    const { File } = await import('expo-file-system');
    device.offered.push({ name: uri.split('/').at(-1)!, bytes: new File(uri).size });
  },
  getSharedPayloads: () => device.shared,
  clearSharedPayloads() {
    device.shared = [];
  },
};

NativeModules.ReactNativeBlobUtil = nativeModule({
  fetchBlob,
  cancelRequest() {},
  // Takes a bare path, as `fetchBlob` does, and adds the scheme itself. The algorithm goes to Node
  // as it is given.
  async hash(path: string, algorithm: string) {
    const { File } = await import('expo-file-system');
    const content = await new File(`file://${path}`).bytes();
    return createHash(algorithm).update(content).digest('hex');
  },
});

// Our own, in `native/`.
NativeModules.ZembDevice = nativeModule({
  async stay() {
    // Read before the mark is set: the first call starts the task with true, a further one while
    // still standing with false.
    const mayHaveSlept = !device.standing;
    device.standing = true;
    AppRegistry.startHeadlessTask(1, 'zemb.standing', { mayHaveSlept });
  },
  async leave() {
    device.standing = false;
  },
  // Hands over the list and empties it in one step, so the same choice is not taken twice.
  takeChoice: async () => device.choice.splice(0),
  isInCall: () => device.inCall,
  sharedText: async () => device.sharedText,
  // The answer tells whether a call left the sound free, not whether others are hushed now:
  // outside a call, `hushOthers(false)` also returns true.
  hushOthers(wanted: boolean) {
    device.hushed = wanted && !device.inCall;
    return !device.inCall;
  },
  playAlone(_sound: string, wanted: boolean) {
    device.silences = wanted && !device.inCall;
  },
  mayHaveCopiedLink: () => device.clipboard.includes('://'),
  isRecorded: () => device.recorded,
});

NativeModules.ZembLook = nativeModule({
  // The path counts from the directory in which the tests run.
  loadFont(_family: string, file: string) {
    if (!existsSync(`assets/fonts/${file}`)) throw new Error(`Font asset not found fonts/${file}`);
  },
  ownSwipes: nothing,
  shows: () => true,
  // As Android 14 does at twice the usual size with letters of 12 to 24 points.
  enlarged: (size: number) => size + 12,
  // The reverse of `enlarged`: 16 becomes 28 there, and 28 becomes 16 here.
  sizeBefore: (points: number) => points - 12,
  // Only a colour already turned into a number is taken; text such as `#fff` throws.
  wear(color: unknown) {
    if (typeof color !== 'number') throw new Error(`The window cannot wear ${color}.`);
  },
});

/**
 * The peers that have invited or been asked, with their names. `sendText` refuses anyone who is
 * not in it.
 */
const names = new Map<string, string>();
/** Other phones in the room speak through the functions that the library has set here. */
export const nearby = {
  onPeerFound: (_peer: string, _name: string) => {},
  onInvitationReceived: (_peer: string, _name: string) => {},
  onConnected: (_peer: string, _name: string) => {},
  onTextReceived: (_peer: string, _text: string) => {},
  sent: [] as string[],
  // For tests, as the other phone. The name is stored first, because `acceptConnection` passes it
  // on later.
  invite(peer: string, name: string) {
    names.set(peer, name);
    nearby.onInvitationReceived(peer, name);
  },
  /** Whether the phone's service is one that insists on the location. */
  needsLocation: false,
  /** The name under which this phone offers itself to others, until it is told to stop, whatever becomes of the window. */
  offered: null as string | null,
  isPlayServicesAvailable: async () => device.hasPlayServices,
  async startAdvertise(name: string) {
    if (nearby.needsLocation && !may('ACCESS_FINE_LOCATION')) {
      throw new Error('8034: MISSING_PERMISSION_ACCESS_COARSE_LOCATION');
    }
    // A second offer fails until `stopAdvertise` has cleared the first.
    if (nearby.offered) throw new Error('8001: STATUS_ALREADY_ADVERTISING');
    nearby.offered = name;
    return name;
  },
  async stopAdvertise() {
    nearby.offered = null;
  },
  startDiscovery: async (name: string) => name,
  stopDiscovery: nothing,
  isReached: true,
  // The peer is entered before the connection is reported, and the other side accepts without
  // being asked.
  async requestConnection(peer: string) {
    if (!nearby.isReached) throw new Error('8007: STATUS_BLUETOOTH_ERROR');
    names.set(peer, '');
    await nearby.acceptConnection(peer);
  },
  rejectConnection: async (peer: string) => void names.delete(peer),
  /** The other side has its say too, so the connection stands later than the answer. */
  async acceptConnection(peer: string) {
    // The timer puts the report after the caller's own wait; the name is looked up only then.
    setTimeout(() => nearby.onConnected(peer, names.get(peer)!));
  },
  async sendText(peer: string, text: string) {
    if (!names.has(peer)) throw new Error('8011: STATUS_ENDPOINT_UNKNOWN');
    nearby.sent.push(text);
  },
  // Forgets all peers at once, but keeps the texts in `sent`.
  disconnect: async () => names.clear(),
};
// Whatever object is asked for, the app gets `nearby` itself, so a handler it sets there is the
// one that a test calls.
jest.doMock('react-native-nitro-modules', () => ({
  NitroModules: { createHybridObject: () => nearby },
}));
jest.doMock('react-native-keyboard-controller', () => require('react-native-keyboard-controller/jest'));
jest.doMock(
  'react-native-safe-area-context',
  () => require('react-native-safe-area-context/jest/mock').default,
);

// The preset's disk serves the newer calls only; its older ones do nothing.
jest.doMock('expo-file-system/legacy', () => ({
  getFreeDiskStorageAsync: async () => device.room,
  // Replaces a file that already lies at the target.
  async moveAsync({ from, to }: { from: string; to: string }) {
    const { File } = await import('expo-file-system');
    await new File(from).move(new File(to), { overwrite: true });
  },
}));
