// npm run android: builds the app and starts it on a phone or emulator. What follows goes to `expo run:android`.
import { spawnSync } from 'node:child_process';
import { copyFileSync, existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { commandOf, gatherTexts, installPackages, node, root, whenChanged } from './setup.mjs';

const PARTS = {
  'platforms/android-36': 'platforms;android-36',
  'build-tools/36.0.0': 'build-tools;36.0.0',
  'ndk/27.1.12297006': 'ndk;27.1.12297006',
  'cmake/3.22.1': 'cmake;3.22.1',
  'platform-tools': 'platform-tools',
};

const ICONS = ['', '-foreground', '-monochrome', '-notification'].map((kind) => `assets/icon${kind}.png`);

const DEFAULT_SDK = { darwin: 'Library/Android/sdk', win32: 'AppData/Local/Android/Sdk' };

function javaVersion({ JAVA_HOME }) {
  const { stderr } = spawnSync(JAVA_HOME ? join(JAVA_HOME, 'bin', 'java') : 'java', ['-version'], {
    encoding: 'utf8',
  });
  return Number(/version "(\d+)/.exec(stderr ?? '')?.[1] ?? 0);
}

const sdkOf = ({ ANDROID_HOME }) =>
  ANDROID_HOME ?? join(homedir(), DEFAULT_SDK[process.platform] ?? 'Android/Sdk');

/** What the build would fail on minutes later, in one sentence; nothing when all is there. */
export function missing(env, nodeVersion = process.versions.node, java = javaVersion(env)) {
  const [major, minor, patch] = nodeVersion.split('.').map(Number);
  if (major === 20 && minor === 19 && patch < 4)
    return `Node ${nodeVersion} is too old: Android needs 20.19.4.`;
  // A newer one starts the build too, which then looks for 17 and fails.
  if (java !== 17)
    return `The build needs JDK 17, and ${java ? `found ${java}` : 'found no Java'}: set JAVA_HOME to it.`;
  const keystore = env.ZEMB_KEYSTORE && resolve(root, env.ZEMB_KEYSTORE);
  if (keystore && !existsSync(keystore))
    return `There is no keystore at ${keystore}, where ZEMB_KEYSTORE points.`;
  if (keystore && !env.ZEMB_KEYSTORE_PASSWORD)
    return 'The keystore needs its password: set ZEMB_KEYSTORE_PASSWORD.';
  const sdk = sdkOf(env);
  if (!existsSync(sdk))
    return `There is no Android SDK in ${sdk}: install it, and set ANDROID_HOME to its folder.`;
  const absent = Object.keys(PARTS).filter((folder) => !existsSync(join(sdk, folder)));
  if (absent.length === 0) return;
  return `The Android SDK lacks some parts. Install them: sdkmanager ${absent.map((folder) => `"${PARTS[folder]}"`).join(' ')}`;
}

const PASTES = 'expo-paste-input/android/src/main/java/expo/modules/pasteinput/ExpoPasteInputView.kt';
const CALLS =
  'react-native-incall-manager/android/src/main/java/com/zxcpoiu/incallmanager/InCallManagerModule.java';
const AVOIDER = 'react-native-keyboard-controller/src/components/KeyboardAvoidingView/hooks.ts';
const COMPRESSOR =
  'react-native-compressor/android/src/main/java/com/reactnativecompressor/Video/VideoCompressor';

/** What stands in a library's source, and what has to stand there instead. */
export const MENDS = [
  // What nearby play compiles with must not be newer than what it runs with, which Gradle 9 refuses.
  [
    'expo-nearby-connections/android/build.gradle',
    "compileOnly project(':expo-modules-core')",
    "implementation project(':expo-modules-core')",
  ],
  // Each picture of a video that is made smaller is announced on the thread that draws the app. Was that held up for more
  // than a tenth of a second, as by a screen that opens, pictures were lost, and with the second one the app ended.
  [`${COMPRESSOR}/videoHelpers/OutputSurface.kt`, 'val timeOutMS = 100\n', 'val timeOutMS = 10_000\n'],
  [
    `${COMPRESSOR}/videoHelpers/OutputSurface.kt`,
    'throw RuntimeException("mFrameAvailable already set, frame could be dropped")',
    'println("A picture of the video comes late.")',
  ],
  // A video of 1080 lines would lose every third one, and come out with jagged edges.
  [
    `${COMPRESSOR}/videoHelpers/TextureRenderer.kt`,
    'GL_TEXTURE_MIN_FILTER,\n            GLES20.GL_NEAREST',
    'GL_TEXTURE_MIN_FILTER,\n            GLES20.GL_LINEAR',
  ],
  // It calls every sound AAC. With another kind a browser would play nothing of the video.
  [
    `${COMPRESSOR}/compressor/Compressor.kt`,
    'return channelCount > 0 &&',
    'return audioFormat.getString(MediaFormat.KEY_MIME) == MediaFormat.MIMETYPE_AUDIO_AAC && channelCount > 0 &&',
  ],
  // Newer phones film sixty pictures a second or more. It would draw them all, and the file would be as many times too large
  // as they are more than thirty.
  [
    `${COMPRESSOR}/compressor/Compressor.kt`,
    'var videoTrackIndex = -5\n',
    'var videoTrackIndex = -5\n          var lastDrawnUs = -1_000_000L\n',
  ],
  [
    `${COMPRESSOR}/compressor/Compressor.kt`,
    'val doRender = bufferInfo.size != 0\n',
    `val doRender = bufferInfo.size != 0 && bufferInfo.presentationTimeUs - lastDrawnUs > 25_000
                                    if (doRender) lastDrawnUs = bufferInfo.presentationTimeUs
`,
  ],
  // The same for a time lapse: it plays thirty a second, however seldom they were taken. Of 0 the library makes thirty.
  [
    `${COMPRESSOR}Helper.kt`,
    'val frameRate = getMetadataInt(metaRetriever, MediaMetadataRetriever.METADATA_KEY_CAPTURE_FRAMERATE)',
    'val frameRate = 0',
  ],
  // Many phones film in a format for brighter pictures that others cannot read. For those Android offers the same pictures once
  // more, right after, as an ordinary video.
  [
    `${COMPRESSOR}/utils/CompressorUtils.kt`,
    'if (mime?.startsWith("video/")!!) return i\n',
    `val next = if (i + 1 < numTracks) extractor.getTrackFormat(i + 1).getString(MediaFormat.KEY_MIME) else null
        val isRepeated = mime == "video/dolby-vision" && next?.startsWith("video/") == true
        if (mime?.startsWith("video/")!! && !isRepeated) return i
`,
  ],
  // USB headphones that were there before a call are known only by a notice that Android 13 does not repeat. Whoever joined a
  // table with them would hear its voices on the loudspeaker.
  [
    CALLS,
    'type == AudioDeviceInfo.TYPE_USB_DEVICE)',
    'type == AudioDeviceInfo.TYPE_USB_DEVICE || type == AudioDeviceInfo.TYPE_USB_HEADSET)',
  ],
  // It looks first whether the loudspeaker is on, which later systems only switch a moment after they were told to. What it
  // had just asked for was still to come, and whoever joined with headphones would hear the voices on the loudspeaker.
  [CALLS, 'if (enable != audioManager.isSpeakerphoneOn())  {', '{ // However it seems to be.'],
  // Of a pasted picture that does not move it writes another one. That forgets which side of a photo is up, and holds up the
  // whole screen while a large one is drawn. So every picture is copied as it is, under an ending that tells its type.
  [PASTES, 'if (mimeType == "image/gif") {', 'if (mimeType.startsWith("image/")) {'],
  [
    PASTES,
    'nanoTime()}.gif"',
    'nanoTime()}." + (context.contentResolver.getType(uri)?.substringAfter("/") ?: "gif")',
  ],
  // After a table's voice it asks for the state that the phone was in before. Was that a call of another app, an older phone
  // would go on as if in one for as long as this app runs. Each app only takes back its own wish.
  [CALLS, 'audioManager.setMode(origAudioMode)', 'audioManager.setMode(AudioManager.MODE_NORMAL)'],
  // The same for the loudspeaker, which the library for sounds has on all the time. Where a phone call was taken meanwhile,
  // which breaks off many a line, an older phone would let everybody around hear it.
  [CALLS, 'setSpeakerphoneOn(origIsSpeakerPhoneOn);', '// The loudspeaker stays off.'],
  // Nor does it mute anybody, and would only switch the microphone on for whoever had muted themselves in that phone call.
  [CALLS, 'if (enable != audioManager.isMicrophoneMute())  {', 'if (false) { // It stays as it is.'],
  // With the loudspeaker it would also ask for a call's mode once more, in the midst of that phone call.
  [
    CALLS,
    'audioManager.setMode(ringing ? AudioManager.MODE_RINGTONE : defaultAudioMode);',
    '// The mode is set by whoever begins.',
  ],
  // Once a photo is cropped it reads the whole one again, on the thread that draws the app: out of a cloud that may take long,
  // and where it fails, it ends the app. All for what the camera noted, which nobody is to have.
  [
    'expo-image-picker/android/src/main/java/expo/modules/imagepicker/contracts/CropImageContract.kt',
    'runBlocking { copyExifData(input.sourceUri.toUri(), input.outputFile, contentResolver) }',
    '// What the camera noted stays behind.',
  ],
  // Over a photo that the cropper cannot read it would end the app as well.
  [
    'expo-image-picker/android/src/main/java/expo/modules/imagepicker/contracts/CropImageContract.kt',
    'requireNotNull(result.uriContent)',
    'result.uriContent ?: return ImagePickerContractResult.Error',
  ],
  // Android says that there is no key also when its key store fails for a moment. The store would take that for a new
  // installation, and delete what it is asked for, or make another key, under which nobody can read the rest any more. Asked
  // for the key itself, Android tells of the failure.
  [
    'expo-secure-store/android/src/main/java/expo/modules/securestore/SecureStoreModule.kt',
    'if (keyStore.containsAlias(keystoreAlias)) {',
    'if (keyStore.getKey(keystoreAlias, null) != null) {',
  ],
  // What was chosen is copied, a long video for half a minute. All of Expo's modules would wait for that, and with them what is
  // sent or opened meanwhile.
  [
    'expo-image-picker/android/src/main/java/expo/modules/imagepicker/ImagePickerModule.kt',
    'mediaHandler.readExtras(result.data, options)',
    'withContext(Dispatchers.IO) { mediaHandler.readExtras(result.data, options) }',
  ],
  // What the keyboard covers is counted from the window's lower edge. With the place on the screen, a field in the lower half
  // of a divided screen, or in a window that floats, would stand as much too high as the window lies below the screen's top.
  [
    'react-native-keyboard-controller/android/src/main/java/com/reactnativekeyboardcontroller/modules/KeyboardControllerModuleImpl.kt',
    'val location = view.screenLocation',
    'val location = IntArray(2).also(view::getLocationInWindow)',
  ],
  // A sheet that opens over the keyboard puts it away. How high it stood was read by the script and written down on the thread
  // that draws, which could hear of its end in between: the sheet then stood on a keyboard that was gone.
  [AVOIDER, 'import { useSharedValue }', 'import { runOnUI, useSharedValue }'],
  [
    AVOIDER,
    `    const initialHeight = -reanimated.height.value;
    const initialProgress = reanimated.progress.value;

    // eslint-disable-next-line react-compiler/react-compiler
    heightWhenOpened.value = initialHeight;
    height.value = initialHeight;
    progress.value = initialProgress;
    isClosed.value = initialProgress === 0;
`,
    `    runOnUI(() => {
      "worklet";

      heightWhenOpened.value = height.value = -reanimated.height.value;
      progress.value = reanimated.progress.value;
      isClosed.value = progress.value === 0;
    })();
`,
  ],
];

/** Mends the libraries' packages where their makers have not. */
export function completePackages() {
  // Nearby play applies a script that only its neighbour brings along.
  copyFileSync(
    join(root, 'node_modules/react-native-nitro-modules/android/fix-prefab.gradle'),
    join(root, 'node_modules/expo-nearby-connections/android/fix-prefab.gradle'),
  );
  for (const [file, lack, mended] of MENDS) {
    const path = join(root, 'node_modules', file);
    const source = readFileSync(path, 'utf8');
    if (source.includes(mended)) continue;
    if (!source.includes(lack)) throw new Error(`${file} has changed: see MENDS in tools/android.mjs.`);
    writeFileSync(path, source.replace(lack, mended));
  }
}

function build() {
  const lack = missing(process.env);
  if (lack) {
    console.error(lack);
    process.exit(1);
  }
  installPackages();
  gatherTexts();
  completePackages();
  node(['node_modules/@shopify/react-native-skia/scripts/install-libs.js']);
  // Whether plain http is allowed is written into the project.
  const isSafe = process.env.ZEMB_ORIGIN?.startsWith('https:');
  whenChanged(
    `android/.${isSafe ? 'https' : 'http'}`,
    ['app.config.ts', 'package-lock.json', 'assets/fonts/', ...ICONS],
    () => {
      rmSync(join(root, 'android'), { recursive: true, force: true });
      node([commandOf('expo'), 'prebuild', '-p', 'android', '--no-install']);
    },
  );
  node([commandOf('expo'), 'run:android', ...process.argv.slice(2)], { ANDROID_HOME: sdkOf(process.env) });
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) build();
