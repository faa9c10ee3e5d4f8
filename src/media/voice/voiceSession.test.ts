/*
 * Drives a voice session through recording, stopping, leaving the app and closing, with the
 * recorder, the audio mode and the app state mocked. Time is faked, so a recording lasts exactly
 * as long as a test lets pass. The tests play the device's part by calling the handlers that the
 * session has registered, then look at its state and at what it asked of the device.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { playDmReceived } from '@/core/audio/sounds';
import { setAudioMode } from '@/platform/audio/audio';
import { askForMicrophone, createRecorder, polishVoice } from '@/platform/audio/recorder';
import { isActive, onActiveChange } from '@/platform/system/appState';
import { createVoiceSession } from './voiceSession';

/**
 * Mock factories run before the module's ordinary constants exist, so the function they hand out
 * has to be hoisted with them.
 */
const ring = vi.hoisted(() => vi.fn());
vi.mock('@/platform/audio/sounds', () => ({ loadSound: () => ring }));
vi.mock('@/core/audio/soundFiles', () => ({ SOUND_FILES: {} }));
vi.mock('@/platform/audio/audio');
vi.mock('@/platform/audio/recorder');
vi.mock('@/platform/system/appState');

beforeEach(() => {
  vi.useFakeTimers();
  // This also removes the answers set for the mocks, so the defaults below have to come after it.
  // A test may then replace one of them without touching the next test.
  vi.resetAllMocks();
  vi.mocked(setAudioMode).mockResolvedValue();
  vi.mocked(askForMicrophone).mockResolvedValue(true);
  vi.mocked(polishVoice).mockImplementation(async (uri) => `polished-${uri}`);
  vi.mocked(isActive).mockReturnValue(true);
  vi.mocked(onActiveChange).mockReturnValue(() => {});
});
afterEach(() => void vi.useRealTimers());

/**
 * Opens a session that already holds a take of 900 ms and returns it with its device and the means
 * to act as the system.
 */
function opened() {
  const device = {
    prepare: vi.fn(async () => {}),
    record: vi.fn(),
    stop: vi.fn(async () => {
      // The end is reported twice, by the event and by the returned address, so that a session
      // which handles both would polish the file twice. `events` is set further down, before
      // anything can call this.
      events.onFinished('raw');
      return 'raw';
    }),
    // Fixed, so the lengths expected after 800 or 30,400 ms show that the time passed counts and
    // not this number.
    recordedMs: () => 1200,
    release: vi.fn(),
  };
  vi.mocked(createRecorder).mockReturnValue(device);
  const session = createVoiceSession({ uri: 'earlier', durationMs: 900 }, () => {});
  const close = session.open();
  const [events] = vi.mocked(createRecorder).mock.calls[0];
  // Looks the listener up only when called, and tells it that the app is no longer active.
  const leaveApp = () => vi.mocked(onActiveChange).mock.calls[0][0](false);
  return { ...session, state: session.store.get, device, events, close, leaveApp };
}

/**
 * With 0 no time passes, but promises that are already settled get to run their next steps.
 */
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);
/**
 * Whether the last audio mode asked for still allows recording. False means that the sound was set
 * back.
 */
const recordsSound = () => vi.mocked(setAudioMode).mock.lastCall?.[0].allowsRecording;

it('records once for two taps, and polishes the file once though two report it', async () => {
  const { start, stop, state, device } = opened();
  // The second start comes while the first is still getting ready. After 1200 ms the state shows
  // whole seconds, hence 1.
  await Promise.all([start(30), start(30)]);
  await pass(1200);
  expect(state()).toMatchObject({ take: null, seconds: 1 });
  const stopping = stop();
  // Until the take is ready, leaving would still lose it.
  expect(state()).toMatchObject({ take: null, seconds: 1 });
  await stopping;
  expect(state()).toMatchObject({
    take: { uri: 'polished-raw', durationMs: 1200 },
    busy: false,
    seconds: null,
  });
  expect(device.record).toHaveBeenCalledOnce();
  expect(polishVoice).toHaveBeenCalledOnce();
  expect(recordsSound()).toBe(false);
});

it('has nothing in it of the messages that arrive meanwhile', async () => {
  const { start, stop } = opened();
  await start(30);
  await pass(800);
  playDmReceived('text');
  // The sound is held back only while recording; the same call after the stop rings once.
  expect(ring).not.toHaveBeenCalled();
  await stop();
  playDmReceived('text');
  expect(ring).toHaveBeenCalledOnce();
});

it('never names more than the limit', async () => {
  const { start, state, events } = opened();
  await start(30);
  // The recorder reports its end 400 ms after the limit, and the take is still given as 30,000 ms.
  await pass(30_400);
  events.onFinished('raw');
  await pass();
  expect(state().take?.durationMs).toBe(30_000);
});

it('refuses a take that is too short', async () => {
  const { start, stop, state } = opened();
  await start(30);
  // After 200 ms the take is refused. The earlier one doesn't come back, as it was given up when
  // the recording began.
  await pass(200);
  await stop();
  expect(state()).toMatchObject({ take: null, message: 'Record a little longer.' });
});

it('keeps the earlier take when the microphone is refused', async () => {
  vi.mocked(askForMicrophone).mockResolvedValue(false);
  const { start, state } = opened();
  await start(30);
  expect(state()).toMatchObject({
    take: { uri: 'earlier' },
    message: 'Microphone access is needed to record.',
  });
});

it('keeps what was recorded when the app is left, also where the phone does not set its sound back', async () => {
  const { start, state, leaveApp } = opened();
  await start(30);
  await pass(800);
  // Set only after the start, so that it is the call for setting the sound back that fails. The
  // take has to come through regardless.
  vi.mocked(setAudioMode).mockRejectedValueOnce(new Error('Dead system'));
  leaveApp();
  await pass();
  expect(state().take).toEqual({ uri: 'polished-raw', durationMs: 800 });
});

it('gives up a start when the app is left, and frees the microphone', async () => {
  const { start, device, leaveApp } = opened();
  // The app is left while the recorder is being prepared, after the start was asked for but before
  // any sound is recorded.
  device.prepare.mockImplementation(async () => leaveApp());
  await start(30);
  expect(device.record).not.toHaveBeenCalled();
  expect(device.stop).toHaveBeenCalled();
  expect(recordsSound()).toBe(false);
});

it('drops a running recording on closing', async () => {
  const { start, device, close } = opened();
  await start(30);
  await pass(800);
  close();
  // Gives work that closing may have set off the chance to run; otherwise the check that nothing
  // was polished would prove little.
  await pass();
  expect(polishVoice).not.toHaveBeenCalled();
  expect(device.release).toHaveBeenCalled();
  expect(recordsSound()).toBe(false);
});

it('tells of a recorder that failed', async () => {
  const { start, state, events } = opened();
  await start(30);
  // The failure comes without a text of its own, and the general message is expected.
  events.onFailed(null);
  expect(state()).toMatchObject({ seconds: null, message: 'Recording was interrupted.' });
});
