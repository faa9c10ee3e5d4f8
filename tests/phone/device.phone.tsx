/*
 * Checks how the app's device layer behaves on a simulated phone. The tests set up that phone
 * through the shared device object, for instance its system number, refused rights or free room,
 * then call a module or render a component. What the phone was made to do is read back from the
 * same object or from spies on native modules. Native events are sent by hand, and comeToFront
 * leaves the app and returns to it. Much of this finishes later, so settle, until and advanced
 * timers stand between an action and its check.
 */
import { readdirSync } from 'node:fs';
import { fireEvent, render, renderHook, screen } from '@testing-library/react-native';
import { Accelerometer } from 'expo-sensors';
import { VideoView as PlayerView } from 'expo-video';
import {
  DeviceEventEmitter,
  Keyboard,
  NativeModules,
  PixelRatio,
  StyleSheet,
  type TextStyle,
  View,
} from 'react-native';
import { getAnimatedStyle } from 'react-native-reanimated';
import { CUE_FILES } from '@/android/arcade/kit/cueFiles';
import { Draggable } from '@/android/arcade/kit/Draggable';
import { useStrokes } from '@/android/arcade/solo/host/useStrokes';
import { EFFECT_FILES } from '@/android/arcade/solo/zembRun/soundFiles';
import { SOUND_FILES } from '@/core/audio/soundFiles';
import { PLAYBACK_AUDIO_MODE } from '@/core/audio/voice';
import { connectivityError } from '@/core/failure';
import { ORIGIN } from '@/core/mediaUrls';
import { NEWS_PATH } from '@/core/news/frames';
import { formatDate, localDay } from '@/core/time/dates';
import { uploadVoice } from '@/core/uploads';
import { Field } from '@/design/controls/Field';
import { Icon } from '@/design/controls/Icon';
import type { CopyChooser } from '@/design/copy';
import { emojiFontReady, loadEmojiFont } from '@/design/emojiFont';
import { Text } from '@/design/Text';
import { TextScaleLimit } from '@/design/TextScaleLimit';
import { createPlaceFinder } from '@/media/places/placeFinder';
import { watchThread } from '@/messages/state/threadChannel';
import { createPlayer, setAudioMode } from '@/platform/audio/audio';
import { loadLoop, loadSound } from '@/platform/audio/sounds';
import { useKeyboardShown } from '@/platform/keys/keyboard';
import { askForCamera, openCamera, openLibrary } from '@/platform/media/library';
import { Glide } from '@/platform/motion/animated';
import { Puppet, usePuppets } from '@/platform/motion/puppets';
import { openLine } from '@/platform/network/line';
import { retryPictures, useMissing } from '@/platform/pictures/missing';
import { SecureSurface } from '@/platform/pictures/secureSurface';
import { VideoView } from '@/platform/pictures/videoView';
import { watchMotion } from '@/platform/sensors/deviceMotion';
import type { MotionReading } from '@/platform/sensors/deviceMotionTypes';
import { askForLocation, watchPosition } from '@/platform/sensors/location';
import { files } from '@/platform/storage/files';
import { recordsIn, writeRecord } from '@/platform/storage/records';
import { getItem, setLastingItem } from '@/platform/storage/secureStore';
import * as deviceInfo from '@/platform/system/deviceInfo';
import { keepAwake } from '@/platform/system/keepAwake';
import { askForNotifications, dismissNotifications, showNotification } from '@/platform/system/notifications';
import { followTimeZone } from '@/platform/system/timeZone';
import { Fingers } from '@/platform/touch/fingers';
import { peerLink } from '@/platform/voice/peerLink';
import { onPhoneCall, type Stream, startCallAudio } from '@/platform/voice/rtc';
import { Layer } from '@/platform/window/Layer';
import { ZembNative } from '@/platform/zembNative';
import { askForNearby, nearbyHost, nearbySend, nearbyStop } from '@/platform/zembNative/nearby';
import { levelOf } from '@/poofs/camera/cameraRules';
import { dependencies } from '../../package.json';
import { comeToFront, expo } from './device/device';
import { hasMediaButtons, interrupt, openPhotos, stall, voices } from './device/media';
import { socketStates } from './device/network';
import { nearby } from './device/system';
import { device, request, settle, signIn, until } from './phone';

const nativePackages = Object.keys(dependencies).filter(
  (name) => /^(expo-|react-native-|@shopify)/.test(name) && !/-(web|apple-.*|properties)$/.test(name),
);
/**
 * The lookbehind drops names such as audio.web.ts, audio.test.ts and audio.d.ts, which would
 * otherwise pass as ordinary .ts files.
 */
const phoneFiles = readdirSync('src/platform', { recursive: true, encoding: 'utf8' })
  .filter((name) => /(?<!\.web|\.test|\.d)\.tsx?$/.test(name))
  .map((name) => `@/platform/${name}`);

test('every native package and every file of the device layer loads', () => {
  const failures = [...nativePackages, ...phoneFiles].flatMap((name) => {
    try {
      require(name);
      return [];
    } catch (error) {
      return `${name}: ${error}`;
    }
  });
  expect(failures).toEqual([]);
});

test('a text has room for the dots and marks below its lines, and what stands around it stays in place', () => {
  const density = 2.75;
  jest.spyOn(PixelRatio, 'get').mockReturnValue(density);
  const letters = jest.spyOn(PixelRatio, 'getFontScale').mockReturnValue(1);
  // Gives back the padding below in whole pixels, and how far margin and padding together push the
  // neighbours. Math.fround narrows the padding to a 32-bit float first, so a value a hair short
  // of a whole pixel loses that pixel here too.
  const room = (words: string, style: object) => {
    const { marginBottom, paddingBottom } = StyleSheet.flatten(
      render(<Text style={{ fontSize: 15, ...style }}>{words}</Text>).getByText(words).props.style,
    );
    return { below: Math.floor(Math.fround(paddingBottom) * density), moves: marginBottom + paddingBottom };
  };
  // Padding of 4 gives 4 × 2.75 = 11 pixels, and a bottom margin of -4 takes it back, so the
  // neighbours do not move.
  expect(room('صديقي علي', { lineHeight: 22 })).toEqual({ below: 11, moves: 0 });
  // The style's own spacing is kept: 4 + 4 = 8 of padding gives 22 pixels, while the margin
  // shrinks from 8 to 4. Together they are 12, just what the style asked for.
  expect(room('صديقي علي', { lineHeight: 22, paddingVertical: 4, margin: 8 })).toEqual({
    below: 22,
    moves: 12,
  });
  // NaN means that no paddingBottom was set, since Math.fround(undefined) is NaN. A line of 30
  // gets no addition, and neither do Latin words in the tighter line.
  expect(room('صديقي علي', { lineHeight: 30 }).below).toBeNaN();
  expect(room('My friend Ali', { lineHeight: 22 }).below).toBeNaN();
  letters.mockReturnValue(2);
  expect(room('صديقي علي', { lineHeight: 22 })).toEqual({ below: 20, moves: 0 });
});

test('emoji stay in the font of a phone that would leave out their colours, and with them the emoji', async () => {
  // Only the first question is answered with no; later calls reach the module itself. Two calls in
  // all show that a refusal is not remembered and that the second load asks again.
  const shows = jest.spyOn(NativeModules.ZembLook, 'shows').mockReturnValueOnce(false);
  await loadEmojiFont();
  expect(emojiFontReady.get()).toBe(false);
  await loadEmojiFont();
  expect(emojiFontReady.get()).toBe(true);
  expect(shows).toHaveBeenCalledTimes(2);
});

test('a glyph that is published without a size is left out, for Android fails over it', () => {
  expect(render(<Icon name="close" size={0} color="red" />).toJSON()).toBeNull();
});

test('lines keep their distance where the phone enlarges small letters more than large ones', () => {
  jest.spyOn(PixelRatio, 'getFontScale').mockReturnValue(2);
  const { enlarged } = NativeModules.ZembLook;
  const style = { fontSize: 15, lineHeight: 24 };
  render(
    <>
      <Text style={style}>wide</Text>
      <Field value="typed" style={style} />
      <TextScaleLimit most={1.2}>
        <Text style={style}>limited</Text>
      </TextScaleLimit>
    </>,
  );
  const { getByText, getByDisplayValue } = screen;
  for (const { props } of [getByText('wide'), getByDisplayValue('typed'), getByText('limited')]) {
    const { fontSize = 0, lineHeight } = StyleSheet.flatten<TextStyle>(props.style);
    // The size the letters really reach: the phone's enlargement, or the size times its cap where
    // that is smaller. With a cap of 1.2 that is 15 × 1.2 = 18, so the line must reach 28.8 to
    // keep 24 / 15 = 1.6.
    const letters = Math.min(enlarged(fontSize), fontSize * (props.maxFontSizeMultiplier ?? 2));
    expect(enlarged(lineHeight) / letters).toBeCloseTo(1.6);
  }
});

test('the window stays out of screenshots until the last protected photo is gone', async () => {
  const Photo = SecureSurface!;
  const photos = (keys: string[]) => (
    <>
      {keys.map((key) => (
        <Photo key={key} data={key} backdrop="#000" fill style={{}} />
      ))}
    </>
  );
  const { rerender } = render(photos(['one', 'two']));
  rerender(photos(['two']));
  await settle();
  expect(device.secured).toBe(true);
  // A screen that is left fades with what it shows.
  rerender(photos([]));
  await settle();
  expect(device.secured).toBe(true);
  // Put away, the window goes on showing it, in the system's list of recent apps too.
  await comeToFront(false);
  // Runs the timers that fall due within five seconds. None of them may lift the protection while
  // the app is away; that has to wait for the return.
  jest.advanceTimersByTime(5000);
  await settle();
  expect(device.secured).toBe(true);
  await comeToFront(true);
  await until(() => !device.secured);
});

test('the watch for screenshots asks once for the right that older phones need', async () => {
  device.system = 33;
  await ZembNative.protectedWatch();
  await ZembNative.protectedUnwatch();
  await ZembNative.protectedWatch();
  expect(device.asked).toEqual(['READ_MEDIA_IMAGES']);
});

test('a screenshot is heard from the window that is there, and a recording also when it ran before', async () => {
  const heard = jest.fn();
  const listening = ZembNative.addListener('protectedCapture', heard);
  // Set before the watch begins, so no event announces this recording. The answer of
  // protectedWatch has to tell of it, and heard gets no call for it.
  device.recorded = true;
  expect(await ZembNative.protectedWatch()).toBe(true);
  DeviceEventEmitter.emit('zembScreenshot');
  // The event below carries no data, so the phone's state has to change first for the listener to
  // be told active: false.
  device.recorded = false;
  DeviceEventEmitter.emit('zembRecording');
  await ZembNative.protectedUnwatch();
  listening.remove();
  expect(heard.mock.calls).toEqual([
    [{ kind: 'screenshot', active: true }],
    [{ kind: 'recording', active: false }],
  ]);
  expect(await ZembNative.protectedWatch()).toBe(false);
  await ZembNative.protectedUnwatch();
});

test('a copied link is handed out once, and is not kept; any other text stays unread', async () => {
  device.clipboard = 'Hear this: https://song.link/horse';
  expect(await ZembNative.takeNewClipboardText()).toBe(device.clipboard);
  expect(await ZembNative.takeNewClipboardText()).toBeNull();
  // The second call has to know the link again without its words lying readable in the secure
  // store; "horse" is the end of that link.
  expect([...device.secureStore.values()].join()).not.toContain('horse');
  device.clipboard = 'correct horse';
  expect(await ZembNative.takeNewClipboardText()).toBeNull();
});

test('an answer that breaks off is a lost connection', async () => {
  await signIn('noura_k');
  device.breaksOff = /get-session/;
  // connectivityError is the rejection handler here, so its verdict is what the promise yields. A
  // request that succeeded would yield 'answered' and fail the comparison.
  expect(await request('/api/auth/get-session').then(() => 'answered', connectivityError)).toBe(true);
});

test('a recording that is no longer there is not taken for a lost connection', async () => {
  await signIn('noura_k');
  await expect(uploadVoice(`${files.cache}gone.m4a`, 1000)).rejects.toThrow('no longer available');
});

test('a line that is ended while it still connects does not stay open', async () => {
  await signIn('noura_k');
  const before = socketStates().length;
  openLine(ORIGIN + NEWS_PATH, { onOpen() {}, onFrame() {} }).end();
  // The count has to grow first; otherwise a socket that was closed earlier could satisfy the
  // second condition before the new one exists.
  await until(() => socketStates().length > before && socketStates().at(-1) === WebSocket.CLOSED);
});

test('a chat that is left while its line still connects does not stay connected, nor connect anew', async () => {
  await signIn('noura_k');
  const before = socketStates().length;
  const { connect } = NativeModules.WebSocketModule;
  jest.spyOn(NativeModules.WebSocketModule, 'connect').mockImplementationOnce((...call) => {
    connect(...call);
    // Leaves right after the native connect was called, before the socket is awaited. leave is
    // declared further down, which works only because watchThread connects after it has returned;
    // a connect during the call would read leave too early and throw.
    queueMicrotask(leave);
  });
  const leave = watchThread('any', () => {});
  await until(() => socketStates().length > before && socketStates().at(-1) === WebSocket.CLOSED);
  jest.advanceTimersByTime(5000);
  await settle();
  expect(socketStates()).toHaveLength(before + 1);
});

test('a picture that is gone for good is asked for ever more rarely, however often the connection was lost', async () => {
  const pauses = jest.spyOn(globalThis, 'setTimeout');
  const { result } = renderHook(() => useMissing('gone.jpg'));
  // Each round reports a loss, waits until the picture counts as missing, and lets retryPictures
  // clear that. A pause of one second doubled thirty times would be about 10^12 milliseconds, and
  // a timer given 2^31 or more fires at once instead of late.
  for (let losses = 0; losses < 30; losses += 1) {
    result.current[1]();
    await until(() => result.current[0]);
    retryPictures();
    await until(() => !result.current[0]);
  }
  // The most that a browser's timer can count.
  expect(Math.max(...pauses.mock.calls.map(([, pause = 0]) => pause))).toBeLessThan(2 ** 31);
  pauses.mockRestore();
});

test('a sheet takes the focus from the field below it, which could not be written in again else', () => {
  const dismissed = jest.spyOn(Keyboard, 'dismiss');
  render(
    <Layer entrance="none" onClose={() => {}}>
      <Text>A sheet</Text>
    </Layer>,
  );
  expect(dismissed).toHaveBeenCalledTimes(1);
});

test('the keyboard is followed as it comes', async () => {
  const { result } = renderHook(useKeyboardShown);
  expect(result.current).toBe(false);
  DeviceEventEmitter.emit('keyboardDidShow', { endCoordinates: { height: 300 } });
  await until(() => result.current);
});

test("a voice note pauses other apps' music; a sound of the interface does not", async () => {
  await setAudioMode(PLAYBACK_AUDIO_MODE);
  const tick = loadSound('tick.wav');
  const player = createPlayer(200);
  player.replace('note.m4a');
  tick();
  player.play();
  // Playing begins some time after play() returns. Without this wait the pause would come first
  // and the note would not be counted.
  await until(() => device.played.length === 2);
  player.pause();
  tick();
  // Stopped before it began: it must not begin after all.
  player.play();
  player.pause();
  await settle();
  expect(device.silences).toBe(false);
  // Four starts leave three entries: tick, note, tick. The last play is missing because pause
  // followed it at once, and of the others only the note interrupts.
  expect(device.played.map(({ interrupts }) => interrupts)).toEqual([false, true, false]);
  player.release();
});

test("after a refused call a voice note plays on, and sounds of the interface leave other apps' music alone", async () => {
  await setAudioMode(PLAYBACK_AUDIO_MODE);
  const player = createPlayer(200);
  player.replace('note.m4a');
  player.play();
  await until(() => device.played.length);
  for (const rings of [true, false]) {
    // The phone's state changes before the interruption is told, so whoever hears of it can
    // already ask whether a call is on. True and then false make up the refused call.
    device.inCall = rings;
    interrupt(rings);
    await settle();
  }
  expect(player.status().playing).toBe(true);
  player.release();
  await settle();
  loadSound('tick.wav')();
  expect(device.played.at(-1)).toEqual({ interrupts: false });
});

test("other apps' music rests for a video, and goes on after it; a call pauses it, and no notification", async () => {
  const { unmount } = render(<VideoView uri="https://pictures.example/rain.mp4" />);
  await until(() => device.silences);
  const { VideoPlayer } = expo.modules.ExpoVideo as { VideoPlayer: { prototype: { pause(): void } } };
  const pause = jest.spyOn(VideoPlayer.prototype, 'pause');
  // The name of the event ends in the same word that playAlone is given. -3 must leave the video
  // running, -2 must pause it.
  DeviceEventEmitter.emit('zembPlayedOver video', -3);
  expect(pause).not.toHaveBeenCalled();
  DeviceEventEmitter.emit('zembPlayedOver video', -2);
  expect(pause).toHaveBeenCalledTimes(1);
  // Also where the video had not begun yet.
  expect(device.silences).toBe(false);
  unmount();
});

test("other apps' music also rests while a video is enlarged, for which the app's own window is left", async () => {
  const playAlone = jest.spyOn(NativeModules.ZembDevice, 'playAlone');
  render(<VideoView uri="https://pictures.example/rain.mp4" />);
  const { props: video } = screen.UNSAFE_getByType(PlayerView);
  video.onFullscreenEnter();
  await comeToFront(false);
  await comeToFront(true);
  // Going away and coming back while enlarged must not give up the silence. The same journey after
  // the exit does, which shows that this check can fail.
  expect(playAlone).not.toHaveBeenCalledWith('video', false);
  video.onFullscreenExit();
  await comeToFront(false);
  await comeToFront(true);
  expect(playAlone).toHaveBeenCalledWith('video', false);
});

test('a video that still loads as the app is left does not sound behind it, and one that is paused lets music go on', async () => {
  render(<VideoView uri="https://pictures.example/rain.mp4" />);
  const { player } = screen.UNSAFE_getByType(PlayerView).props;
  const pause = jest.fn();
  // The event tells only whether the video plays, so the status is put on the player beforehand
  // for the listener to read. The mocked pause is counted but changes nothing by itself.
  const change = (isPlaying: boolean, status: string) => {
    Object.assign(player, { status, pause });
    player.emit('playingChange', { isPlaying });
  };
  change(true, 'readyToPlay');
  // Not playing while still loading is a wait and not a pause, so other music has to stay silent.
  change(false, 'loading');
  expect([pause.mock.calls.length, device.silences]).toEqual([0, true]);
  await comeToFront(false);
  change(true, 'readyToPlay');
  expect(pause).toHaveBeenCalledTimes(1);
  await comeToFront(true);
  change(true, 'readyToPlay');
  expect(device.silences).toBe(true);
  change(false, 'readyToPlay');
  expect(device.silences).toBe(false);
});

test('a video that did not load says so, and one that breaks off leaves its place to its controls', async () => {
  const onFailed = jest.fn();
  // The first series fails before it was ever ready and is reported. The second was ready once, so
  // its error is not, which leaves one call over both rounds.
  for (const statuses of [
    ['loading', 'error'],
    ['loading', 'readyToPlay', 'loading', 'error'],
  ]) {
    const { unmount } = render(<VideoView uri="https://pictures.example/rain.mp4" onFailed={onFailed} />);
    const { player } = screen.UNSAFE_getByType(PlayerView).props;
    for (const status of statuses) player.emit('statusChange', { status });
    unmount();
  }
  expect(onFailed).toHaveBeenCalledTimes(1);
});

test("a sound that cannot be loaded gives other apps' music back", async () => {
  await setAudioMode(PLAYBACK_AUDIO_MODE);
  device.offline = true;
  const player = createPlayer(200);
  player.replace('note.m4a');
  player.play();
  await until(() => player.status().failed);
  await settle();
  expect(device.silences).toBe(false);
  player.release();
});

test("other apps' music rests also after a voice note had to wait for the network, and who waits can stop it", async () => {
  await setAudioMode(PLAYBACK_AUDIO_MODE);
  const player = createPlayer(200);
  player.replace('note.m4a');
  player.play();
  await until(() => device.silences);
  stall(true);
  // A note that waits for data still counts as playing and keeps its claim on the sound, so pause
  // has something to end.
  expect([player.status().playing, device.silences]).toEqual([true, true]);
  player.pause();
  expect(player.status().playing).toBe(false);
  player.release();
});

test('the screen stays on in a new window too, until nobody needs it any more', async () => {
  const end = keepAwake();
  // The window is gone, and its light with it. Ending the hold now must neither fail nor leave a
  // count behind that upsets the holds in the next window.
  Object.assign(device, { isOpen: false, lit: false });
  end();
  device.isOpen = true;
  const endings = [keepAwake(), keepAwake()];
  endings[0]();
  await settle();
  expect(device.lit).toBe(true);
  endings[1]();
  await settle();
  expect(device.lit).toBe(false);
});

test('a phone call stays at the ear when the app is opened and used meanwhile', async () => {
  device.inCall = true;
  await setAudioMode(PLAYBACK_AUDIO_MODE);
  const player = createPlayer(200);
  player.replace('note.m4a');
  player.play();
  await until(() => device.played.length);
  player.release();
  expect(device.loud).toBe(false);
});

test('a sound that a game plays for every point begins anew each time, and is told to only once', () => {
  const pop = loadSound('pop.mp3');
  for (let point = 0; point < 5; point++) pop();
  expect(device.played).toHaveLength(5);
});

test('every sound of the app is heard in one evening, and a voice note after them', async () => {
  const sounds = [...Object.values(SOUND_FILES), ...Object.values(CUE_FILES), ...Object.values(EFFECT_FILES)];
  // Guards the count below: with empty lists the loop would play nothing, and the voice note alone
  // would satisfy it.
  expect(sounds.length).toBeGreaterThan(40);
  for (const sound of sounds) loadSound(sound)();
  const player = createPlayer(200);
  player.replace('note.m4a');
  player.play();
  await settle();
  expect(device.played).toHaveLength(sounds.length + 1);
  // The buttons of the headphones belong to whatever sounds outside.
  expect(hasMediaButtons()).toBe(true);
  await comeToFront(false);
  loadSound('message.mp3')();
  expect(hasMediaButtons()).toBe(false);
  await comeToFront(true);
  // What closes along with the player may still ask for silence.
  player.release();
  player.pause();
});

test('the music of a game does not go on aloud when the headphones are pulled out', async () => {
  const music = loadLoop('plains.mp3', 0.1);
  await music.start();
  expect(hasMediaButtons()).toBe(true);
  DeviceEventEmitter.emit('zembUnplugged');
  expect(hasMediaButtons()).toBe(false);
  music.stop();
});

/**
 * slot is the text that dismissNotifications is given later. The simulated system also lists a
 * notification under its slot and not under id, as the next test shows.
 */
const notify = (id: string, slot: string, quiet = false) =>
  showNotification({ id, slot, title: 'Omar', body: '', subject: { owner: '' }, quiet });

test('the latest notification shows however many are there already', async () => {
  await askForNotifications();
  for (let count = 1; count <= 30; count += 1) await notify(`${count}`, `/post/${count}`);
  await until(() => device.notifications.at(-1)?.id === '/post/30');
});

test('a notification that was read in the very moment it came does not stay', async () => {
  await askForNotifications();
  for (const isInFront of [true, false]) {
    await comeToFront(isInFront);
    await notify('message', '/chat/1');
    await dismissNotifications('/chat/1');
    // Lets a notification that is still on its way arrive, for it must not appear even if showing
    // it finishes after the dismissal.
    await settle();
    expect(device.notifications).toEqual([]);
  }
  await comeToFront(true);
});

// Android has notification channels from system 26 on, and there the sound belongs to the channel,
// no longer to the single notification. 25 and 36 lie on either side, and quiet has to hold on
// both.
test.each([25, 36])(
  'a notification that comes with another one does not ring on system %i',
  async (system) => {
    device.system = system;
    const level = jest.replaceProperty(deviceInfo, 'apiLevel', system);
    await askForNotifications();
    await notify('1', '/post/1');
    await notify('2', '/post/2', true);
    expect(device.notifications.map(({ rings }) => rings)).toEqual([true, false]);
    level.restore();
  },
);

test('after a journey the times are those of the place, though the engine keeps those of home', async () => {
  // Half past twelve in UTC. Kiritimati is 14 hours ahead, which gives 02:30 on the next day, so
  // the date has to follow too. St John's is two and a half hours behind in July, which gives
  // 10:00.
  const noon = Date.parse('2026-07-09T12:30:00Z');
  const shown = () =>
    `${formatDate(noon, 'en-GB', { hour: '2-digit', minute: '2-digit' })} ${localDay(noon)}`;
  const atHome = shown();
  const zone = jest.spyOn(Intl.DateTimeFormat.prototype, 'resolvedOptions');
  const arriveIn = async (timeZone?: string) => {
    // Changes only the zone that the engine reports, not the one it reckons with. Without an
    // argument the true report comes back, and with it the times of home.
    if (timeZone) zone.mockReturnValue({ timeZone } as Intl.ResolvedDateTimeFormatOptions);
    else zone.mockRestore();
    await comeToFront(false);
    await comeToFront(true);
    return shown();
  };
  followTimeZone();
  expect([await arriveIn('Pacific/Kiritimati'), await arriveIn('America/St_Johns')]).toEqual([
    '02:30 2026-07-10',
    '10:00 2026-07-09',
  ]);
  expect(await arriveIn()).toBe(atHome);
});

test('only who wants a place is asked to switch the location on, and only once', async () => {
  await askForLocation();
  device.locates = false;
  await Promise.allSettled([ZembNative.isLikelyDriving(false), watchPosition(1000, 1, () => {})]);
  expect(device.activities).toEqual([]);
  const language = { ar: false, copy: (english: string) => english };
  const finder = createPlaceFinder(null, () => language as Pick<CopyChooser, 'ar' | 'copy'>);
  await expect(finder.locateDevice(true)).rejects.toThrow('Could not get location.');
  expect(device.activities).toEqual(['switch the location on']);
});

test('how the phone is held is told by its weight alone, until nobody looks', async () => {
  const remove = jest.fn();
  // With addListener replaced the sensor stays silent; the listener that watchMotion hands over is
  // taken from the recorded call and given one reading by hand.
  const sensor = jest.spyOn(Accelerometer, 'addListener').mockReturnValue({ remove });
  const readings: MotionReading[] = [];
  const stop = watchMotion((reading) => readings.push(reading));
  // Upright, and turned a little clockwise.
  sensor.mock.lastCall?.[0]({ x: -0.1, y: 1, z: 0, timestamp: 0 });
  const [{ rotation, accelerationIncludingGravity }] = readings;
  // The lean is atan(0.1 / 1) = 5.71 degrees. The two angles below are in radians: atan(1 / 0.1) =
  // 1.471 rounds to 1.5, and atan(0.1 / 1) = 0.0997 rounds to 0.1.
  expect(levelOf(accelerationIncludingGravity!)).toBeCloseTo(5.7, 1);
  expect([rotation!.beta, rotation!.gamma].map((angle) => angle.toFixed(1))).toEqual(['1.5', '0.1']);
  stop();
  expect(remove).toHaveBeenCalled();
  sensor.mockRestore();
});

test('of what is chosen in the library a GIF keeps moving, and each photo becomes one that everything can read', async () => {
  device.library = [
    'server/demo/pictures/gifs/rain.gif',
    'server/demo/pictures/songs/dunesong0007.webp',
    'assets/cover.jpg',
  ];
  const chosen = await openLibrary({ limit: 4, quality: 0.85 });
  // The kind is told by the first three bytes, whatever the name says: a WebP file begins with
  // RIFF, a JPEG with ff d8 ff.
  const marks = await Promise.all(
    chosen.map(async ({ uri }) => [...(await files.readBytes(uri)).slice(0, 3)]),
  );
  expect(marks).toEqual([[...Buffer.from('GIF')], [...Buffer.from('RIF')], [0xff, 0xd8, 0xff]]);
  expect(chosen.map(({ mimeType, fileName }) => [mimeType, fileName])).toEqual([
    ['image/gif', 'rain.gif'],
    ['image/webp', 'dunesong0007.webp'],
    ['image/jpeg', 'cover.jpg'],
  ]);
  expect(openPhotos.size).toBe(0);
});

test('whoever refuses an old phone the right to its files is told that the camera needs it', async () => {
  // The refusal is in place before anything is asked. askForCamera still resolves, and it is
  // openCamera that rejects and names the reason.
  Object.assign(device, { system: 28, refused: ['WRITE_EXTERNAL_STORAGE'] });
  await askForCamera();
  await expect(openCamera({})).rejects.toThrow('access to the photos and files');
});

test('whoever chooses too many photos on an old phone, whose picker knows no limit, hears of it', async () => {
  const level = jest.replaceProperty(deviceInfo, 'apiLevel', 28);
  device.library = Array(5).fill('assets/cover.jpg');
  const onTooMany = jest.fn();
  // Two of the five are cut off, but onTooMany is called once for the whole choice, not once for
  // each photo left out.
  expect(await openLibrary({ limit: 3, onTooMany })).toHaveLength(3);
  expect(onTooMany).toHaveBeenCalledTimes(1);
  level.restore();
});

test('a call goes to the headset, unless the person refuses it', async () => {
  await startCallAudio();
  expect(device.headset).toBe(true);
  device.refused = ['BLUETOOTH_CONNECT'];
  await startCallAudio();
  expect(device.headset).toBe(false);
});

test('after a phone call an older phone goes back to the headset', async () => {
  device.system = 30;
  const level = jest.replaceProperty(deviceInfo, 'apiLevel', 30);
  const stop = onPhoneCall(() => {});
  // The call takes the sound away for a while and then gives it back. startCallAudio is not called
  // here, so going back to the headset is left to what onPhoneCall set up.
  for (const eventText of ['AUDIOFOCUS_LOSS_TRANSIENT', 'AUDIOFOCUS_GAIN'])
    DeviceEventEmitter.emit('onAudioFocusChange', { eventText });
  expect(device.headset).toBe(true);
  stop();
  level.restore();
});

test('whoever was muted before their voice came is not heard', async () => {
  const microphone = { id: 'own', getAudioTracks: () => [{ id: 'own' }] } as unknown as Stream;
  const link = peerLink(microphone, [], () => {});
  // There is no voice yet that could be muted. The link has to remember the wish and apply it when
  // the answer brings one.
  link.setAudible(false);
  await link.hear({ type: 'answer', sdp: '' });
  expect([...voices.values()]).toEqual([false]);
  link.setAudible(true);
  expect([...voices.values()]).toEqual([true]);
});

test('a table nearby takes in the phone that knows its code, and hears nobody else', async () => {
  const heard: string[] = [];
  const listening = ZembNative.addListener('nearby', ({ type, data }) => heard.push(`${type} ${data}`));
  await nearbyHost('4711');
  nearby.invite('stranger', '1234');
  nearby.invite('guest', '4711');
  await settle();
  nearby.onTextReceived('stranger', 'cheat');
  nearby.onTextReceived('guest', 'e4');
  await nearbySend('e5');
  await nearbyStop();
  await nearbySend('too late');
  listening.remove();
  // 'connected ' ends in a space because type and data are joined and a connection brings no data.
  // The wrong code kept the stranger and 'cheat' out. After nearbyStop sending does nothing and
  // raises no error, so 'too late' is missing.
  expect([heard, nearby.sent]).toEqual([['connected ', 'message e4'], ['e5']]);
});

test('a table nearby is not offered all night by a phone that was put away, and is there again at the return', async () => {
  const heard: string[] = [];
  const listening = ZembNative.addListener('nearby', ({ type }) => heard.push(type));
  const meet = async () => {
    nearby.invite('guest', '4711');
    await until(() => heard.at(-1) === 'connected');
  };
  await nearbyHost('4711');
  await meet();
  await comeToFront(false);
  jest.advanceTimersByTime(5000);
  await comeToFront(true);
  // A minute in front must not end the table, so a countdown that began during the five seconds
  // away has to be cancelled at the return.
  jest.advanceTimersByTime(60_000);
  expect([nearby.offered, heard]).toEqual(['4711', ['connected']]);
  await comeToFront(false);
  // Five seconds away kept the table and twenty have to end it, so the time allowed lies between
  // the two.
  jest.advanceTimersByTime(20_000);
  expect(nearby.offered).toBeNull();
  await comeToFront(true);
  await meet();
  expect([nearby.offered, heard]).toEqual(['4711', ['connected', 'disconnected', 'connected']]);
  await nearbyStop();
  await comeToFront(false);
  await comeToFront(true);
  expect(nearby.offered).toBeNull();
  listening.remove();
});

test('nearby play asks for the location only where the phone needs it, and names what was refused', async () => {
  await askForNearby();
  await nearbyHost('4711');
  await nearbyStop();
  expect(device.asked.filter((right) => /LOCATION/.test(right))).toEqual([]);
  device.refused = ['ACCESS_FINE_LOCATION', 'BLUETOOTH_SCAN'];
  nearby.needsLocation = true;
  await expect(nearbyHost('4711')).rejects.toThrow('precise location');
  await nearbyStop();
  // Android knows BLUETOOTH_SCAN only from system 31 on, so on 30 the location is what the message
  // names. On 34 the refused Bluetooth right has its turn.
  Object.assign(device, { asked: [], system: 30 });
  await expect(askForNearby()).rejects.toThrow('precise location');
  device.system = 34;
  await expect(askForNearby()).rejects.toThrow('Bluetooth');
  device.hasPlayServices = false;
  await expect(askForNearby()).rejects.toThrow('This phone lacks');
});

test('puppets take their poses from the animation thread, in the words of the flock', async () => {
  const { result: puppets } = renderHook(usePuppets);
  const { getByTestId } = render(
    <Puppet
      testID="sheep"
      puppets={puppets.current}
      name="sheep"
      first={{ transform: 'translate(1px, 2px)' }}
    />,
  );
  const pose = () => getAnimatedStyle(getByTestId('sheep') as never);
  expect(pose()).toMatchObject({ transform: 'translate(1px, 2px)' });
  const next = 'translate(3px, 4.5px) perspective(210px) rotateX(5deg) scaleX(0.9) scaleY(1.1)';
  // move finds a puppet by its name and works without a new render, so the pose arrives later. The
  // opacity serves as the sign that it did.
  puppets.current.move({ sheep: { transform: next, opacity: 0.5 } });
  await until(() => pose().opacity === 0.5);
  expect(pose()).toMatchObject({ transform: next });
});

test('a surface for several fingers follows those that came down on it, and keeps the "back" swipe away', () => {
  const told = jest.fn();
  const owned = jest.spyOn(NativeModules.ZembLook, 'ownSwipes');
  const { root } = render(<Fingers onChange={told} />);
  const touch = (kind: string, ...touches: { identifier: string; pageX: number; pageY: number }[]) =>
    fireEvent(root, kind, { nativeEvent: { touches, changedTouches: touches.slice(-1) } });
  // Gives the surface its bounds of 300 by 52: a finger at y = 20 comes down inside them, one at y
  // = 400 outside.
  fireEvent(root, 'layout', { nativeEvent: { layout: { width: 300, height: 52 } } });
  const held = { identifier: '0', pageX: 10, pageY: 20 };
  const beside = { identifier: '1', pageX: 200, pageY: 400 };
  touch('touchStart', held);
  touch('touchStart', held, beside);
  expect(told).toHaveBeenLastCalledWith([{ x: 10, y: 20 }]);
  // The held finger is now second in the list and at y = 70, below the surface. It is still
  // followed, because the place where it came down decides, and its identifier finds it rather
  // than its position.
  touch('touchMove', beside, { ...held, pageY: 70 });
  expect(told).toHaveBeenLastCalledWith([{ x: 10, y: 70 }]);
  expect(owned).toHaveBeenCalledTimes(1);
});

test('two thumbs that take turns on a board each count for themselves, whatever rests beside it', () => {
  const stroke = jest.fn();
  const { result: board } = renderHook(() => useStrokes(stroke));
  const { root } = render(<View {...board.current} />);
  const touch = (kind: string, identifier: string, x: number, y: number, stillDown = 1) =>
    fireEvent(root, kind, {
      nativeEvent: { identifier, pageX: x, pageY: y, locationX: x, locationY: y, touches: Array(stillDown) },
    });
  fireEvent(root, 'layout', { nativeEvent: { layout: { width: 300, height: 300 } } });
  // The grip at x = -8 and the finger at y = 400 come down outside the 300 by 300 board, so
  // neither may yield a stroke.
  touch('touchStart', 'grip', -8, 150);
  touch('touchStart', 'left', 40, 200, 2);
  touch('touchStart', 'right', 260, 100, 3);
  touch('touchStart', 'below', 100, 400, 4);
  touch('touchEnd', 'below', 200, 400, 3);
  touch('touchEnd', 'left', 40, 120, 2);
  touch('touchEnd', 'grip', -8, 250, 1);
  touch('touchEnd', 'right', 260, 180, 0);
  // Strokes are told as fingers lift, left before right, and each keeps its own start although the
  // two overlap in time.
  expect(stroke.mock.calls).toEqual([
    [
      { x: 40, y: 200 },
      { x: 40, y: 120 },
    ],
    [
      { x: 260, y: 100 },
      { x: 260, y: 180 },
    ],
  ]);
});

test('a card follows its own finger and falls where that left it, though another one rests beside it', () => {
  const fell = jest.fn();
  const none = () => {};
  const { root } = render(<Draggable label="Ace" onTap={none} onDrag={none} onDrop={fell} onCancel={none} />);
  const at = (identifier: string, pageX: number) => ({
    identifier,
    pageX,
    pageY: 0,
    locationX: 5,
    locationY: 6,
  });
  /** Of the moves of several fingers a phone tells only the last by itself. */
  const touch = (kind: string, ...touches: ReturnType<typeof at>[]) =>
    fireEvent(root, kind, { nativeEvent: { ...touches.at(-1), touches } });
  touch('touchStart', at('0', 10));
  // The event's own fields are those of finger 1 at 300. The card has to look up finger 0 among
  // the touches or it would jump.
  touch('touchMove', at('0', 50), at('1', 300));
  touch('touchMove', at('0', 90), at('1', 300));
  for (const finger of [at('0', 90), at('1', 300)])
    fireEvent(root, 'touchEnd', { nativeEvent: { ...finger, touches: [] } });
  // One drop at 90, where finger 0 was lifted; lifting finger 1 adds none. 5 and 6 are where the
  // touch lay within the card.
  expect(fell.mock.calls).toEqual([[{ x: 90, y: 0, grabX: 5, grabY: 6 }]]);
});

test('a card that is dragged by fingers is played by the keys of a real keyboard too', () => {
  const play = jest.fn();
  const none = () => {};
  const { root } = render(<Draggable label="Ace" onTap={play} onDrag={none} onDrop={none} onCancel={none} />);
  // Android lets only what is focusable in this sense answer keys, and calls that a click.
  expect(root.props.focusable).toBe(true);
  fireEvent(root, 'click');
  expect(play).toHaveBeenCalledTimes(1);
});

test('an angle reaches the animation thread in plain decimals', () => {
  // Put into a string as it is, 3.4e-13 would read "3.4e-13deg", with an exponent that the pattern
  // refuses. -370.25 has to keep its full turn and not shrink to -10.25.
  const turned = (rotate: number) =>
    StyleSheet.flatten(render(<Glide to={{ rotate }} duration={0} />).root.props.style).transform;
  // What rounding leaves of a clock's hand at the full hour.
  expect(turned(3.4e-13)).toEqual([{ rotate: expect.stringMatching(/^0(\.0+)?deg$/) }]);
  expect(turned(-370.25)).toEqual([{ rotate: expect.stringMatching(/^-370\.250*deg$/) }]);
});

test('a finished record takes the place of the earlier one', async () => {
  const [record, finished] = [`${files.documents}post.json`, `${files.documents}post.tmp`];
  await files.write(record, 'earlier');
  await files.write(finished, 'later');
  await ZembNative.commitQueuedPost(finished, record);
  expect([await files.readText(record), files.exists(finished)]).toEqual(['later', false]);
});

test('a record over whose writing the app was ended is there at the next start', async () => {
  const folder = `${files.documents}records/`;
  await files.write(`${folder}a.json`, 'earlier');
  // The leftover carries the record's name, a mark and .tmp. From that name recordsIn has to see
  // that it belongs to a.json, and put it in the place of the older text.
  await files.write(`${folder}a.x1y2.tmp`, 'later');
  expect(await recordsIn(folder)).toEqual([`${folder}a.json`]);
  expect([await files.readText(`${folder}a.json`), files.list(folder)]).toEqual([
    'later',
    [`${folder}a.json`],
  ]);

  // What is being written now comes into its place by itself.
  const writing = writeRecord(`${folder}b.json`, 'now');
  // The writing is not awaited yet, so recordsIn runs while it is under way and must not treat its
  // unfinished file as a leftover.
  await recordsIn(folder);
  await writing;
  expect(await files.readText(`${folder}b.json`)).toBe('now');
});

test('a disk that is full before the end leaves the older file, and no half photo', async () => {
  const uri = `${files.documents}deep/down/note.json`;
  await files.write(uri, 'older');
  device.room = 0;
  const { File } = await import('expo-file-system');
  const write = jest.spyOn(File.prototype, 'write');
  // A function and not an arrow, since it needs the file as this. It replaces one call only, so
  // this.write inside it reaches the real method and three bytes land before the error.
  write.mockImplementationOnce(function (this: InstanceType<typeof File>) {
    this.write('new');
    throw new Error('write failed: ENOSPC');
  });
  await expect(files.write(uri, 'newer')).rejects.toThrow('There is no room left');
  // Of bytes the library writes those that there is room for, and is content.
  write.mockImplementationOnce(function (this: InstanceType<typeof File>) {
    this.write('new');
  });
  // Three bytes of five were written and nothing was thrown, so files.write has to notice the
  // difference itself.
  await expect(files.write(uri, new Uint8Array(5))).rejects.toThrow('There is no room left');
  write.mockRestore();
  expect(await files.readText(uri)).toBe('older');
  expect(files.list(files.cache).filter((name) => name.endsWith('.part'))).toEqual([]);

  await expect(ZembNative.compressPhoto(uri)).rejects.toThrow('There is no room left');
  // Half a copy of a large one gives its room back as it goes.
  device.hasLargePhotos = true;
  // Removing the half copy gives back 10^9 bytes here. Measured only afterwards, the phone would
  // seem to have room, so the cause has to be settled before the removal.
  jest.spyOn(files, 'remove').mockImplementationOnce(() => Object.assign(device, { room: 10 ** 9 }));
  await expect(ZembNative.compressPhoto(uri)).rejects.toThrow('There is no room left');
});

test('a key that a full disk has no room for is not taken for kept, and the one before it stays', async () => {
  await setLastingItem('key.old', 'first');
  device.room = 0;
  for (const key of ['key.old', 'key.new']) {
    await expect(setLastingItem(key, 'second')).rejects.toThrow('There is no room left');
  }
  expect([await getItem('key.old'), await getItem('key.new')]).toEqual(['first', null]);
});

test('a photo that another app lends as a mere stream is copied whole', async () => {
  const { File } = await import('expo-file-system');
  const lent = `${files.cache}stream`;
  await files.write(lent, 'photo');
  // The library asks how long it is, and hears nothing.
  const copy = jest.spyOn(File.prototype, 'copy').mockImplementationOnce(async () => {});
  // copy resolves without writing and without an error, so files.copy has to notice the missing
  // bytes and bring them over in another way.
  await files.copy(lent, `${files.cache}photo`);
  copy.mockRestore();
  expect(await files.readText(`${files.cache}photo`)).toBe('photo');
});

test('a phone that has lost the key of the secure store knows at its next start who has signed in since', () => {
  // Loads the module anew for each call, with nothing left of what it held in memory. What one
  // start knows of another must come from storage.
  const start = (work: (marks: typeof import('@/platform/zembNative/sessionMark')) => void) =>
    jest.isolateModules(() => work(require('@/platform/zembNative/sessionMark')));
  start(({ noteSessionMark }) => noteSessionMark('zemb_mark=first'));
  // From here on the old key is refused. The second start therefore knows no mark, yet what it
  // notes must be readable at the third, and 'first' must not return.
  device.refusesKey = true;
  start(({ sessionFingerprint, noteSessionMark }) => {
    expect(sessionFingerprint('')).toBeNull();
    noteSessionMark('zemb_mark=second');
  });
  start(({ sessionFingerprint }) => expect(sessionFingerprint('')).toBe('second'));
});

test('a session mark that the secure store cannot open just now is none until it can', async () => {
  device.secureStore.set('zemb.native.mark', 'first');
  // Only the first read throws. Its null must not be remembered, nor the stored mark deleted,
  // since the second call has to find 'first'.
  jest
    .spyOn(expo.modules.ExpoSecureStore as { getValueWithKeySync(): string }, 'getValueWithKeySync')
    .mockImplementationOnce(() => {
      throw new Error('Could not decrypt the value');
    });
  jest.isolateModules(() => {
    const { sessionFingerprint } = require('@/platform/zembNative/sessionMark');
    expect([sessionFingerprint(''), sessionFingerprint('')]).toEqual([null, 'first']);
  });
});
