// Storage, rights and the services of the system.
import { createHash, randomFillSync, randomUUID } from 'node:crypto';
import { AppRegistry, AppState, DeviceEventEmitter, NativeModules, Platform } from 'react-native';
import { device, expo, grants, held, nativeModule, nothing, type Shown } from './device';

jest.doMock('expo-constants', () => {
  const real = jest.requireActual('expo-constants');
  const config = require('../../../app.config').default;
  const expoConfig = { ...config, extra: { ...config.extra, origin: outside.server.origin } };
  return { ...real, __esModule: true, default: { ...real.default, expoConfig } };
});
expo.modules.ExpoGo = undefined;

// Jest's views lack it, and are never laid out.
Object.assign(require('@react-native/jest-preset/jest/MockNativeMethods').default, {
  getBoundingClientRect: () => ({ x: 0, y: 0, top: 0, bottom: 0, left: 0, right: 0, width: 0, height: 0 }),
});

// Android 16.
Object.defineProperty(Platform, 'Version', { value: 36 });

AppState.currentState = 'active';
AppState.addEventListener = (name, listener) => DeviceEventEmitter.addListener(`app-${name}`, listener);

const read = (key: string) => device.secureStore.get(key) ?? null;
const write = (value: string, key: string) => void device.secureStore.set(key, value);
expo.modules.ExpoSecureStore = {
  getValueWithKeySync: read,
  setValueWithKeySync: write,
  getValueWithKeyAsync: async (key: string) => read(key),
  setValueWithKeyAsync: async (value: string, key: string) => write(value, key),
  deleteValueWithKeyAsync: async (key: string) => void device.secureStore.delete(key),
};

const secure = (secured: boolean) => async () => void Object.assign(device, { secured });
expo.modules.ExpoScreenCapture = {
  preventScreenCapture: secure(true),
  allowScreenCapture: secure(false),
  getPermissionsAsync: held('screenshots'),
  requestPermissionsAsync: grants('screenshots'),
};

NativeModules.ScreenGuard = nativeModule();

jest.doMock('react-native/Libraries/Modal/Modal', () => {
  const { default: Preset } = jest.requireActual('@react-native/jest-preset/jest/mocks/Modal');
  return {
    __esModule: true,
    default: class Modal extends Preset {
      window = { secured: false };
      componentDidMount() {
        this.window.secured = device.secured;
        device.windows.push(this.window);
      }
      componentWillUnmount() {
        device.windows = device.windows.filter((window) => window !== this.window);
      }
    },
  };
});

// Jest's preset prefers the mocks that these packages bring, which answer nothing.
Object.assign(require('expo-crypto/mocks/ExpoCrypto'), {
  randomUUID: () => randomUUID(),
  getRandomValues: (bytes: Uint8Array) => randomFillSync(bytes),
  digest: (algorithm: string, output: Uint8Array, content: Uint8Array) =>
    output.set(createHash(algorithm.replace('-', '')).update(content).digest()),
  digestStringAsync: async (algorithm: string, text: string, { encoding }: { encoding: 'hex' | 'base64' }) =>
    createHash(algorithm.replace('-', '')).update(text).digest(encoding),
});
Object.assign(require('expo-clipboard/mocks/ExpoClipboard'), {
  getStringAsync: async () => device.clipboard,
  setStringAsync: async (clipboard: string) => !!Object.assign(device, { clipboard }),
});

jest.doMock('expo-notifications', () => ({
  AndroidImportance: {},
  getPermissionsAsync: held('notifications'),
  requestPermissionsAsync: grants('notifications'),
  getDevicePushTokenAsync: () => Promise.reject(new Error('This build has no account with a push service.')),
  setNotificationHandler() {},
  setNotificationChannelAsync: nothing,
  scheduleNotificationAsync: async ({ content }: { content: Shown }) => {
    // The system says nothing when it may not show them.
    if (!device.refused.includes('notifications')) device.notifications.push(content);
  },
  dismissAllNotificationsAsync: async () => void device.notifications.splice(0),
  clearLastNotificationResponse() {},
  getLastNotificationResponse: () => null,
  addNotificationResponseReceivedListener: (listener: (tap: object) => void) =>
    DeviceEventEmitter.addListener('notificationTap', (content: Shown) =>
      listener({ notification: { request: { content } } }),
    ),
}));

const answerTo = (right: string) => (device.refused.includes(right) ? 'never_ask_again' : 'granted');

NativeModules.PermissionsAndroid = nativeModule({
  async requestMultiplePermissions(rights: string[]) {
    device.asked.push(...rights);
    return Object.fromEntries(rights.map((right) => [right, answerTo(right)]));
  },
  async requestPermission(right: string) {
    device.asked.push(right);
    return answerTo(right);
  },
});

expo.modules.ExpoLightSensor = { isAvailableAsync: async () => false };
expo.modules.ExpoIntentLauncher = {
  async startActivity(action: string) {
    device.activities.push(action);
    return { resultCode: 0 };
  },
};
jest.doMock('expo-device', () => ({
  ...jest.requireActual('expo-device'),
  isSideLoadingEnabledAsync: async () => device.installs,
}));
expo.modules.ExpoKeepAwake = { activate: nothing, deactivate: nothing, isAvailableAsync: async () => true };
expo.modules.ExpoScreenOrientation = { lockAsync: nothing, getOrientationAsync: async () => 1 };
expo.modules.ExpoSharing = {
  shareAsync: nothing,
  getSharedPayloads: () => device.shared,
  clearSharedPayloads() {},
};

NativeModules.ReactNativeBlobUtil = nativeModule({
  async hash(path: string, algorithm: string) {
    const { File } = await import('expo-file-system');
    const content = await new File(`file://${path}`).bytes();
    return createHash(algorithm).update(content).digest('hex');
  },
});

// Our own, in `native/`.
NativeModules.ZembDevice = nativeModule({
  async stay() {
    if (!device.standing) AppRegistry.startHeadlessTask(1, 'zemb.standing', {});
    device.standing = true;
  },
  async leave() {
    device.standing = false;
  },
});
jest.doMock('react-native-nitro-modules', () => ({
  NitroModules: { createHybridObject: () => nativeModule() },
}));
jest.doMock('react-native-keyboard-controller', () => require('react-native-keyboard-controller/jest'));
jest.doMock(
  'react-native-safe-area-context',
  () => require('react-native-safe-area-context/jest/mock').default,
);

// The preset's disk serves the newer calls only; its older ones do nothing.
jest.doMock('expo-file-system/legacy', () => ({
  async moveAsync({ from, to }: { from: string; to: string }) {
    const { File } = await import('expo-file-system');
    await new File(from).move(new File(to), { overwrite: true });
  },
}));
