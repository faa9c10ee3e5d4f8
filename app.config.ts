import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { ExpoConfig } from 'expo/config';
import {
  AndroidConfig,
  type ConfigPlugin,
  withAndroidManifest,
  withAppBuildGradle,
  withDangerousMod,
  withMainActivity,
  withMainApplication,
} from 'expo/config-plugins.js';

// The address of the server that a phone build talks to; the web build talks to the server that serves it.
const origin = process.env.ZEMB_ORIGIN ?? 'http://10.0.2.2:4600';

// The mark's comma is red, and would vanish on the brand's colour.
const ICON_GROUND = '#1C1B22';

// What the template and the libraries ask for on behalf of things that the app never does.
const UNUSED_PERMISSIONS = [
  'android.permission.ACTIVITY_RECOGNITION',
  'android.permission.DOWNLOAD_WITHOUT_NOTIFICATION',
  'android.permission.SYSTEM_ALERT_WINDOW',
  // The rest comes with what the libraries download: a key behind a fingerprint, the store's referrer, …
  'android.permission.USE_BIOMETRIC',
  'android.permission.USE_FINGERPRINT',
  'com.google.android.finsky.permission.BIND_GET_INSTALL_REFERRER_SERVICE',
  // … and a count on the app's icon, in the way of each launcher.
  'android.permission.READ_APP_BADGE',
  'com.anddoes.launcher.permission.UPDATE_COUNT',
  'com.htc.launcher.permission.READ_SETTINGS',
  'com.htc.launcher.permission.UPDATE_SHORTCUT',
  'com.huawei.android.launcher.permission.CHANGE_BADGE',
  'com.huawei.android.launcher.permission.READ_SETTINGS',
  'com.huawei.android.launcher.permission.WRITE_SETTINGS',
  'com.majeur.launcher.permission.UPDATE_BADGE',
  'com.oppo.launcher.permission.READ_SETTINGS',
  'com.oppo.launcher.permission.WRITE_SETTINGS',
  'com.sec.android.provider.badge.permission.READ',
  'com.sec.android.provider.badge.permission.WRITE',
  'com.sonyericsson.home.permission.BROADCAST_BADGE',
  'com.sonymobile.home.permission.PROVIDER_INSERT_BADGE',
  'me.everything.badger.permission.BADGE_COUNT_READ',
  'me.everything.badger.permission.BADGE_COUNT_WRITE',
];

const config: ExpoConfig = {
  name: 'Zemb',
  slug: 'zemb',
  version: '1.0.0',
  orientation: 'portrait',
  icon: './assets/icon.png',
  scheme: 'zemb',
  // Heads the app's card in the list of recent apps, up to Android 8.
  primaryColor: ICON_GROUND,
  userInterfaceStyle: 'automatic',
  platforms: ['android', 'web'],
  android: {
    package: 'app.zemb.kdl',
    versionCode: 1,
    // Keys and sign-ins stay on the phone they were made for.
    allowBackup: false,
    adaptiveIcon: {
      foregroundImage: './assets/icon-foreground.png',
      monochromeImage: './assets/icon-monochrome.png',
      backgroundColor: ICON_GROUND,
    },
    blockedPermissions: UNUSED_PERMISSIONS,
    permissions: [
      'ACCESS_COARSE_LOCATION',
      'ACCESS_FINE_LOCATION',
      'ACCESS_NETWORK_STATE',
      'CAMERA',
      'DETECT_SCREEN_RECORDING',
      'MODIFY_AUDIO_SETTINGS',
      'FOREGROUND_SERVICE',
      'FOREGROUND_SERVICE_REMOTE_MESSAGING',
      // Without it the library reads the motion sensor five times a second from Android 12 on.
      'HIGH_SAMPLING_RATE_SENSORS',
      'POST_NOTIFICATIONS',
      'RECEIVE_BOOT_COMPLETED',
      'RECORD_AUDIO',
      'REQUEST_INSTALL_PACKAGES',
      'SCHEDULE_EXACT_ALARM',
      'VIBRATE',
      'WAKE_LOCK',
    ],
  },
  web: { bundler: 'metro', output: 'single', favicon: './assets/icon.png' },
  plugins: [
    [
      'expo-router',
      {
        root: './src/routes',
        sitemap: false,
        asyncRoutes: { web: true, android: false, default: 'development' },
      },
    ],
    [
      'expo-splash-screen',
      { image: './assets/icon-foreground.png', imageWidth: 240, backgroundColor: ICON_GROUND },
    ],
    [
      'expo-build-properties',
      {
        android: {
          // Android lets a release build use plain http only when it says so: this one does if its server has no https.
          usesCleartextTraffic: origin.startsWith('http:'),
          // A release carries the native code of phones alone, compressed: an update may have 100 MiB.
          buildArchs: ['armeabi-v7a', 'arm64-v8a'],
          useLegacyPackaging: true,
        },
      },
    ],
    'expo-secure-store',
    ['expo-font', { fonts: ['assets/fonts'] }],
    ['expo-audio', { enableBackgroundPlayback: false }],
    // Heeded only by a build from its source, which package.json asks for. The scanner would make each update larger.
    ['expo-camera', { barcodeScannerEnabled: false }],
    'expo-image',
    'expo-location',
    'expo-nearby-connections',
    ['expo-notifications', { icon: './assets/icon-notification.png', color: '#E62F17' }],
    [
      'expo-sharing',
      {
        android: {
          enabled: true,
          singleShareMimeTypes: ['text/plain', 'image/*'],
          multipleShareMimeTypes: ['image/*'],
        },
      },
    ],
  ],
  extra: { origin },
};

// The Android code of our own lies in `native/`.
const SERVICE = {
  $: {
    'android:name': '.StandingService',
    'android:exported': 'false' as const,
    // Android lets the service run only if the manifest says what it is for.
    'android:foregroundServiceType': 'remoteMessaging',
  },
};
const named = (name: string) => ({ $: { 'android:name': name } });
const RESTART = {
  $: {
    'android:name': '.Restart',
    'android:enabled': 'false' as const,
    'android:exported': 'false' as const,
  },
  'intent-filter': [
    {
      action: ['BOOT_COMPLETED', 'MY_PACKAGE_REPLACED'].map((event) =>
        named(`android.intent.action.${event}`),
      ),
    },
  ],
};
/** From Android 16 on, tablets and unfolded phones would else stretch the app, and never turn it for a game. */
const KEEPS_ITS_SHAPE = {
  $: {
    'android:name': 'android.window.PROPERTY_COMPAT_ALLOW_RESTRICTED_RESIZABILITY',
    'android:value': 'true',
  },
};

const withService: ConfigPlugin = (project) =>
  withAndroidManifest(project, (manifest) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(manifest.modResults);
    application.service = [...(application.service ?? []), SERVICE];
    application.receiver = [...(application.receiver ?? []), RESTART];
    const window = AndroidConfig.Manifest.getMainActivityOrThrow(manifest.modResults);
    // Else larger or bolder letters of the system's, a wireless keyboard that wakes or falls asleep, a phone unfolded to a
    // display of other colours, or on Android 7 another network, would have the window made anew, which then opens at its
    // start.
    window.$['android:configChanges'] +=
      '|mcc|mnc|navigation|touchscreen|fontScale|fontWeightAdjustment|grammaticalGender|colorMode';
    Object.assign(window, { property: [KEEPS_ITS_SHAPE] });
    // A library that the video compression brings along says the opposite, and the build would stop over it.
    Object.assign(application.$, { 'tools:replace': 'android:allowBackup' });
    // Until Android 7 pictures lie in the memory that an app gets for its objects. An upright photo of 13 megapixels is there
    // twice while it is turned, which many phones have no room for else.
    Object.assign(application.$, { 'android:largeHeap': 'true' });
    return manifest;
  });

/** Android's merger reads no instruction that follows a hint for the linter, so that one would be lost in a debug build. */
const withoutHints: ConfigPlugin = (project) =>
  withDangerousMod(project, [
    'android',
    (all) => {
      for (const kind of ['debug', 'debugOptimized']) {
        const file = join(all.modRequest.platformProjectRoot, 'app/src', kind, 'AndroidManifest.xml');
        writeFileSync(file, readFileSync(file, 'utf8').replace(/ tools:(ignore|targetApi)="[^"]*"/g, ''));
      }
      return all;
    },
  ]);

const withPackage: ConfigPlugin = (project) =>
  withMainApplication(project, (file) => {
    file.modResults.contents = file.modResults.contents.replace(
      '// add(MyReactNativePackage())',
      'add(ZembPackage())',
    );
    return file;
  });

const withOwnWindow: ConfigPlugin = (project) =>
  withMainActivity(project, (file) => {
    file.modResults.contents = file.modResults.contents
      .replace('onCreate(null)', 'onCreate(savedInstanceState)')
      .replace(': ReactActivity()', ': ZembWindow()');
    return file;
  });

const withOwnCode: ConfigPlugin = (project) =>
  withAppBuildGradle(project, (file) => {
    file.modResults.contents += "\napply from: '../../native/app.gradle'\n";
    return file;
  });

export default [withService, withoutHints, withPackage, withOwnWindow, withOwnCode].reduce(
  (project, add) => add(project),
  config,
);
