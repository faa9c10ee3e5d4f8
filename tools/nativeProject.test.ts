import { execFileSync } from 'node:child_process';
import {
  copyFileSync,
  existsSync,
  mkdtempSync,
  readFileSync,
  realpathSync,
  rmSync,
  symlinkSync,
} from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import { rootCertificates } from 'node:tls';
import { runInThisContext } from 'node:vm';
import { transformSync } from 'esbuild';
import { afterAll, expect, test } from 'vitest';
import { expo as settings } from '../package.json';
import { packages } from '../package-lock.json';
import { completePackages, MENDS, missing } from './android.mjs';
import { commandOf } from './setup.mjs';

/** Each file of `src/platform` that needs a permission. A library that brings another one fails the test. */
const NEEDS = {
  'audio/recorder.ts': ['RECORD_AUDIO'],
  'camera/camera.tsx': ['CAMERA'],
  // The system's camera, before Android 10.
  'media/library.ts': ['WRITE_EXTERNAL_STORAGE'],
  'network/http.ts': ['INTERNET'],
  'sensors/deviceMotion.ts': ['HIGH_SAMPLING_RATE_SENSORS'],
  'sensors/location.ts': ['ACCESS_COARSE_LOCATION', 'ACCESS_FINE_LOCATION'],
  'system/notifications.ts': ['POST_NOTIFICATIONS'],
  'system/staying.ts': [
    'FOREGROUND_SERVICE',
    'FOREGROUND_SERVICE_REMOTE_MESSAGING',
    'RECEIVE_BOOT_COMPLETED',
    'SCHEDULE_EXACT_ALARM',
  ],
  'touch/haptics.ts': ['VIBRATE'],
  'voice/rtc.ts': ['ACCESS_NETWORK_STATE', 'MODIFY_AUDIO_SETTINGS', 'WAKE_LOCK'],
  'zembNative/nearby.ts': [
    'ACCESS_WIFI_STATE',
    'BLUETOOTH',
    'BLUETOOTH_ADMIN',
    'BLUETOOTH_ADVERTISE',
    'BLUETOOTH_CONNECT',
    'BLUETOOTH_SCAN',
    'CHANGE_WIFI_STATE',
    'NEARBY_WIFI_DEVICES',
  ],
  'zembNative/recordings.ts': ['DETECT_SCREEN_RECORDING'],
  // Up to Android 12, on 13, and from 14 on.
  'zembNative/screenshots.ts': ['READ_EXTERNAL_STORAGE', 'READ_MEDIA_IMAGES', 'DETECT_SCREEN_CAPTURE'],
  'zembNative/updates/packages.ts': ['REQUEST_INSTALL_PACKAGES'],
};

/**
 * Runs the command with the same Node as the tests and returns what it prints. A command that
 * fails throws, which fails whoever called it.
 */
const expo = (...args: string[]) =>
  execFileSync(process.execPath, [commandOf('expo'), ...args], {
    encoding: 'utf8',
    env: { ...process.env, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' },
  });
/**
 * This runs as the file loads, so a configuration that cannot be evaluated fails the whole file
 * and not one test.
 */
const config = JSON.parse(expo('config', '--type', 'introspect', '--json'));
/**
 * The manifest is XML turned into objects: attributes lie under `$`, and child elements are arrays
 * even where there is one, hence `application[0].$`.
 */
const { manifest } = config._internal.modResults.android.manifest;

test('the Android project that is generated has its id, its link scheme, its shares and its service', () => {
  expect(config.android.package).toBe('app.zemb.kdl');
  // Searching the whole application as text spares the test from knowing which activity or service
  // an entry stands in.
  expect(JSON.stringify(manifest.application)).toContain('"android:scheme":"zemb"');
  expect(manifest.application[0].$).toMatchObject({
    'android:usesCleartextTraffic': 'true',
    'android:largeHeap': 'true',
    // Else the manifests of the libraries cannot be merged with it.
    'tools:replace': 'android:allowBackup',
  });
  expect(JSON.stringify(manifest.application)).toContain('android.intent.action.SEND_MULTIPLE');
  expect(JSON.stringify(manifest.application)).toContain('"android:foregroundServiceType":"remoteMessaging"');
  expect(JSON.stringify(manifest.application)).toContain('"android.intent.action.BOOT_COMPLETED"');
  // `keyboardHidden` may stand anywhere, but `navigation` and `fontScale` must each follow a `|`,
  // in this order: `keyboard|keyboardHidden|navigation|fontScale` passes, and a list that begins
  // with `navigation` does not.
  expect(manifest.application[0].activity[0].$['android:configChanges']).toMatch(
    /^(?=.*\bkeyboardHidden\b).*\|navigation\b.*\|fontScale\b/,
  );
});

test('merged with those of the libraries, its manifest asks only for permissions that are used', () => {
  // The keys of the lock file's packages are folders such as `node_modules/name`, so each leads
  // straight to the library's manifest, if it has one. In a set, a permission that several
  // libraries ask for counts once.
  const merged = new Set(
    Object.keys(packages)
      .map((folder) => `${folder}/android/src/main/AndroidManifest.xml`)
      .filter((file) => existsSync(file))
      .flatMap((file) => [...readFileSync(file, 'utf8').matchAll(/<uses-permission[^>]*:name="([^"]+)"/g)])
      .map(([, name]) => name),
  );
  // The app's own entries have to come after those of the libraries: one marked `remove` takes out
  // what a library brought, which must be in the set by then.
  for (const { $ } of manifest['uses-permission']) {
    if ($['tools:node'] === 'remove') merged.delete($['android:name']);
    else merged.add($['android:name']);
  }

  // `android.permission.CAMERA` becomes `CAMERA`. A permission with another prefix keeps its full
  // name, and so cannot slip through as one of the short names.
  const asked = [...merged].map((name) => name.replace('android.permission.', ''));
  // Equality works both ways: a permission that nobody asks for any more fails too. As the set
  // holds each name once, a permission may stand under only one file of `NEEDS`.
  expect(asked.sort()).toEqual(Object.values(NEEDS).flat().sort());
  // An entry whose file was moved or deleted fails here, so that no permission stays justified by
  // code that is gone.
  expect(Object.keys(NEEDS).filter((file) => !existsSync(`src/platform/${file}`))).toEqual([]);
});

// Links to what the project is generated from: it is made around these, and not in this folder.
const folder = realpathSync(mkdtempSync(join(tmpdir(), 'zemb-android-')));
// Removing the folder takes away the links themselves and leaves what they point to.
afterAll(() => rmSync(folder, { recursive: true }));

test('the generated project has our code in its places, and finds every script that it builds on', () => {
  // Copied and not linked, since prebuild may rewrite the scripts in `package.json`, and through a
  // link that would change the project's own.
  copyFileSync('package.json', join(folder, 'package.json'));
  for (const name of ['app.config.ts', 'assets', 'native', 'node_modules']) {
    // The target has to be absolute: a relative one would be looked up from the temporary folder.
    symlinkSync(resolve(name), join(folder, name));
  }
  expo('prebuild', folder, '-p', 'android', '--no-install');
  const read = (path: string) => readFileSync(join(folder, 'android', path), 'utf8');
  const code = 'app/src/main/java/app/zemb/kdl';
  // Only white space may come before it on the line, so a call that is commented out does not
  // count.
  expect(read(`${code}/MainApplication.kt`)).toMatch(/^\s*add\(ZembPackage\(\)\)/m);
  expect(read(`${code}/MainActivity.kt`)).toContain('super.onCreate(savedInstanceState)');
  expect(read(`${code}/MainActivity.kt`)).toMatch(/^class MainActivity : ZembWindow\(\) \{/m);
  expect(read('app/src/debug/AndroidManifest.xml')).not.toMatch(/tools:(ignore|targetApi)/);
  // Follows the build as Gradle would: `app/build.gradle` applies our script, and that names our
  // source folder, relative to `android/app`. If either line is missing, `exec` gives null and
  // taking it apart throws, which fails the test.
  const [, ownScript] = /^apply from: '(.+)'/m.exec(read('app/build.gradle'))!;
  const [, ownCode] = /java\.srcDir '(.+)'/.exec(read(`app/${ownScript}`))!;
  expect(existsSync(join(folder, 'android/app', ownCode, 'app/zemb/kdl/ZembPackage.java'))).toBe(true);

  const fonts = readFileSync('src/design/fontFiles.ts', 'utf8').match(/[\w-]+\.[ot]tf/g)!;
  // Guards the loop below, which would pass without checking anything if the pattern found no
  // names.
  expect(fonts.length).toBeGreaterThan(10);
  // Needs no `expect`: reading a font that was not put there throws.
  for (const font of fonts) read(`app/src/main/assets/fonts/${font}`);

  const [, release] = /release\.setRoot\('(.+)'/.exec(read(`app/${ownScript}`))!;
  const own = (path: string) => readFileSync(join(folder, 'android/app', release, path), 'utf8');
  const [, trust] = /networkSecurityConfig="@(.+)"/.exec(own('AndroidManifest.xml'))!;
  const [, root] = /"@(raw.+)"/.exec(own(`res/${trust}.xml`))!;
  // The certificate must be, letter for letter, one of the roots that Node carries. Those have no
  // line break at the end, which is why the file is trimmed.
  expect(rootCertificates).toContain(own(`res/${root}.pem`).trim());

  const gradle = ['build.gradle', 'settings.gradle', 'app/build.gradle'].map(read).join('\n');
  // The second group is filled only where the lookup starts from another package, as in
  // `require.resolve('a', { paths: [require.resolve('b')] })`: `a` is then searched for from where
  // `b` lies, and otherwise from the project.
  const asked = [
    ...gradle.matchAll(/require\.resolve\('([^']+)'(?:, \{ paths: \[require\.resolve\('([^']+)')?/g),
  ];
  const absent = asked.filter(([, name, from]) => {
    const start = createRequire(join(folder, 'package.json'));
    return !existsSync((from ? createRequire(start.resolve(from)) : start).resolve(name));
  });
  expect(absent).toEqual([]);
  expect(asked.length).toBeGreaterThan(5);
  // Two minutes on a busy machine, for it loads the whole build tool.
}, 600_000);

// Has to come before `scripts` is read below. Tests start only once the whole file has loaded, so
// those further up see the completed packages as well.
completePackages();

/** The build scripts of the libraries that come along, without what stands in an `if`: that is for their own makers. */
const scripts = Object.keys(packages)
  .flatMap((folder) => ['build.gradle', 'build.gradle.kts'].map((name) => `${folder}/android/${name}`))
  .filter((file) => existsSync(file))
  .map((file) => ({ file, lines: readFileSync(file, 'utf8').split('\n') }));

test('every script that a library applies is there once its packages are completed', () => {
  // `apply from:` must begin the line, which leaves out indented ones. A leading `$projectDir/` is
  // dropped, as the path is joined to the script's folder anyway; paths with any other variable
  // are not looked at.
  const absent = scripts.flatMap(({ file, lines }) =>
    lines
      .map((line) => /^apply from: ["'](?:\$projectDir\/)?([^"'$]+)["']/.exec(line)?.[1])
      .filter((path) => path && !existsSync(join(dirname(file), path)))
      .map((path) => `${file}: ${path}`),
  );
  expect(absent).toEqual([]);
  expect(scripts.length).toBeGreaterThan(20);
});

test('every library whose source is mended is built from it', () => {
  const { buildFromSource } = settings.autolinking.android;
  // Expo's autolinking takes a library's prebuilt archive from `local-maven-repo` unless it is
  // listed in `buildFromSource`, and a mend to the source would then have no effect. The package's
  // name is what comes before `/android/`, with its scope if it has one.
  const builtBefore = MENDS.map(([file]) => file.split('/android/')[0]).filter(
    (name) => existsSync(`node_modules/${name}/local-maven-repo`) && !buildFromSource.includes(name),
  );
  expect(builtBefore).toEqual([]);
});

test('making a video smaller does not end the app while the phone is busy with something else', () => {
  const code =
    'react-native-compressor/android/src/main/java/com/reactnativecompressor/Video/VideoCompressor';
  // The pattern looks from `onFrameAvailable` to the end of the file, so a `throw` in a later
  // function fails the test too.
  const surface = readFileSync(`node_modules/${code}/videoHelpers/OutputSurface.kt`, 'utf8');
  // It runs on the thread that draws the app, where nobody catches.
  expect(surface).toMatch(/fun onFrameAvailable\((?![\s\S]*throw)/);
});

test('of a video that is made smaller about thirty pictures a second are drawn, and all where there are no more', () => {
  const code =
    'react-native-compressor/android/src/main/java/com/reactnativecompressor/Video/VideoCompressor';
  const source = readFileSync(`node_modules/${code}/compressor/Compressor.kt`, 'utf8');
  // If the condition is no longer found, this is NaN, no comparison holds, and every count below
  // is 0.
  const least = Number(/presentationTimeUs - lastDrawnUs > ([\d_]+)/.exec(source)?.[1].replace('_', ''));
  // Plays one second of video through the same condition. `last` starts a second early so that the
  // picture at 0 is drawn.
  const drawnOf = (rate: number) => {
    const times = Array.from({ length: rate }, (_, place) => (place * 1_000_000) / rate);
    let last = -1_000_000;
    return times.filter((time) => {
      const isDrawn = time - last > least;
      if (isDrawn) last = time;
      return isDrawn;
    }).length;
  };
  // At 50 a second, pictures are 20,000 µs apart: one step is too short and two are enough, which
  // leaves 25. At 120, three steps (25,000) must be too short and four (33,333) enough, which
  // leaves 30. So the limit has to lie between these two.
  expect([24, 30, 50, 60, 120].map(drawnOf)).toEqual([24, 30, 25, 30, 30]);
});

test("the room for the keyboard is measured in the app's own window, which may lie in the lower half of the screen", () => {
  const code = 'react-native-keyboard-controller/android/src/main/java/com/reactnativekeyboardcontroller';
  const module = readFileSync(`node_modules/${code}/modules/KeyboardControllerModuleImpl.kt`, 'utf8');
  expect(module).toMatch(/fun viewPositionInWindow\((?![\s\S]*screenLocation)/);
});

test('a sheet does not stand on the keyboard that goes as it opens', () => {
  const hooks = 'node_modules/react-native-keyboard-controller/src/components/KeyboardAvoidingView/hooks.ts';
  const { code } = transformSync(readFileSync(hooks, 'utf8'), { loader: 'ts', format: 'cjs' });
  /** What the script has handed to the thread that draws. */
  const jobs: (() => void)[] = [];
  // Stands for the thread the code is on. While false, a write to a shared value only waits in
  // `jobs`, as a write from the script reaches the drawing thread later; while true, it counts at
  // once.
  let isDrawing = false;
  const shared = (held: unknown) => ({
    get value() {
      return held;
    },
    set value(next) {
      if (isDrawing) held = next;
      else jobs.push(() => (held = next));
    },
  });
  // The keyboard is fully open, 300 high, at the moment the sheet is made.
  const keyboard = { height: shared(-300), progress: shared(1) };
  const libraries: Record<string, object> = {
    react: { useLayoutEffect: (effect: () => void) => effect() },
    'react-native': { Platform: { OS: 'android' } },
    'react-native-reanimated': {
      useSharedValue: shared,
      // Like the real one, it returns a function, and the job is queued only when that is called.
      runOnUI: (job: () => void) => () => jobs.push(job),
    },
    '../../context': { useKeyboardContext: () => ({ reanimated: keyboard }) },
    '../../hooks': { useKeyboardHandler() {} },
  };
  const module = { exports: {} as { useKeyboardAnimation(): Record<string, { value: unknown }> } };
  // esbuild's CommonJS code assigns `module.exports` anew, so the wrapper hands in `module`, and
  // the result is read from it afterwards.
  runInThisContext(`(module, require) => {${code}}`)(module, (name: string) => libraries[name]);
  const sheet = module.exports.useKeyboardAnimation();
  isDrawing = true;
  // The keyboard closes before the queued jobs run. Code that took the old progress along from the
  // script would now write 1 over it; code that reads it inside the job finds 0.
  keyboard.height.value = keyboard.progress.value = 0;
  for (const job of jobs) job();
  expect([sheet.progress.value, sheet.isClosed.value]).toEqual([0, true]);
});

test("a chosen video is not copied on the thread that all of Expo's modules share", () => {
  const picker = 'node_modules/expo-image-picker/android/src/main/java/expo/modules/imagepicker';
  const module = readFileSync(`${picker}/ImagePickerModule.kt`, 'utf8');
  // Cuts out the one function, up to the first closing brace indented by two spaces.
  const [choosing] = /suspend fun launchContract\([\s\S]*?\n {2}\}/.exec(module)!;
  // Exactly one line may call `readExtras`, and the switch to the IO dispatcher must stand before
  // it on that line.
  expect(choosing.match(/.*readExtras/g)).toEqual([expect.stringContaining('withContext(Dispatchers.IO)')]);
});

test('a photo that cannot be cropped, or is gone by then, does not end the app', () => {
  const picker = 'node_modules/expo-image-picker/android/src/main/java/expo/modules/imagepicker';
  const contract = readFileSync(`${picker}/contracts/CropImageContract.kt`, 'utf8');
  // It runs on the thread that draws the app, where nobody catches.
  expect(contract).toMatch(/fun parseResult\((?![\s\S]*(runBlocking|requireNotNull\(result))/);
});

test('a key store that fails for a moment costs a phone neither its keys nor what lies under them', () => {
  const code = 'node_modules/expo-secure-store/android/src/main/java/expo/modules/securestore';
  const store = readFileSync(`${code}/SecureStoreModule.kt`, 'utf8');
  // Only this function is cut out, so `containsAlias` may still be used elsewhere in the module.
  const [finding] = /fun <\S+ : \S+> getKeyEntry\([\s\S]*?\n {2}\}/.exec(store)!;
  // Its "no" may also mean that it does not know.
  expect(finding).not.toContain('containsAlias');
});

test("a table's voice takes along only its own wishes as it ends, and leaves a phone call at the ear", () => {
  const code = 'react-native-incall-manager/android/src/main/java/com/zxcpoiu/incallmanager';
  const module = readFileSync(`node_modules/${code}/InCallManagerModule.java`, 'utf8');
  const [restoring] = /void restoreOriginalAudioSetup\(\) \{[\s\S]*?\n {4}\}/.exec(module)!;
  // One call is allowed, with the fixed normal mode: putting back a remembered mode would fail, as
  // would a second call.
  expect(restoring.match(/setMode\(.*\)/g)).toEqual(['setMode(AudioManager.MODE_NORMAL)']);
  expect(restoring).not.toMatch(/setSpeakerphoneOn\(/);
});

test('what comes and goes with an animation brings along what metro.config.cjs leaves out of the start', () => {
  const entrances = readFileSync(
    'node_modules/react-native-reanimated/src/layoutReanimation/index.ts',
    'utf8',
  );
  expect(entrances).toMatch(/^import '.\/animationsManager';/m);
});

test('no library compiles with a project that it does not run with', () => {
  // Leading spaces are allowed, since dependencies stand inside a block.
  const torn = scripts.filter(({ lines }) => lines.some((line) => /^\s*compileOnly project\(/.test(line)));
  expect(torn.map(({ file }) => file)).toEqual([]);
});

test('no library insists on another SDK, NDK or Kotlin than the project has', () => {
  const versions = readFileSync('node_modules/react-native/gradle/libs.versions.toml', 'utf8');
  const ours = (name: string) => new RegExp(`^${name} = "(.+)"`, 'm').exec(versions)?.[1];
  // Only versions written out as numbers are caught. `compileSdkVersion 34` gives `34`, to be
  // compared with React Native's own, while a version taken from a variable or function gives
  // nothing and passes.
  const fixed = {
    compileSdk: /^\s*compileSdk(?:Version)?[ =(]+(\d+)/,
    ndkVersion: /^\s*ndkVersion[ =(]+["']([\d.]+)/,
    kotlin: /kotlin-gradle-plugin:([\d.]+)/,
  };
  const others = scripts.flatMap(({ file, lines }) =>
    Object.entries(fixed).flatMap(([name, asked]) =>
      lines
        .map((line) => asked.exec(line)?.[1])
        .filter((version) => version && version !== ours(name))
        .map((version) => `${file}: ${name} ${version}`),
    ),
  );
  expect(others).toEqual([]);
});

test('what the Android build lacks is said in one sentence, before it begins', () => {
  const nowhere = { ANDROID_HOME: '/nowhere' };
  expect(missing(nowhere, '20.19.1', 17)).toContain('Node 20.19.1 is too old');
  // 11 and 21 are both refused: the JDK has to be 17, not at least 17.
  expect(missing(nowhere, '20.19.4', 11)).toContain('needs JDK 17, and found 11');
  expect(missing(nowhere, '20.19.4', 21)).toContain('needs JDK 17, and found 21');
  expect(missing(nowhere, '20.19.4', 17)).toContain('no Android SDK in /nowhere');
  // `tools` is a folder that exists but holds no NDK, and below, `package.json` serves as a
  // keystore file that exists.
  expect(missing({ ANDROID_HOME: 'tools' }, '22.13.0', 17)).toContain('"ndk;27.1.12297006"');
  expect(missing({ ZEMB_KEYSTORE: 'lost.keystore' }, '22.13.0', 17)).toMatch(/no keystore .*lost\.keystore/);
  expect(missing({ ZEMB_KEYSTORE: 'package.json' }, '22.13.0', 17)).toContain('set ZEMB_KEYSTORE_PASSWORD');
});
