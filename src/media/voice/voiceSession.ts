import { hushForRecording } from '@/core/audio/sounds';
import { PLAYBACK_AUDIO_MODE, RECORDING_AUDIO_MODE } from '@/core/audio/voice';
import { failureMessage } from '@/core/failure';
import { createStore } from '@/core/store';
import { setAudioMode } from '@/platform/audio/audio';
import { askForMicrophone, createRecorder, polishVoice } from '@/platform/audio/recorder';
import type { Recorder } from '@/platform/audio/recorderTypes';
import { isActive, onActiveChange } from '@/platform/system/appState';

const SHORTEST_MS = 300;
const TICK_MS = 150;

export interface VoiceTake {
  uri: string;
  durationMs: number;
}

/** A take that its host does not have yet, or one that is still being recorded. */
export type UnusedTake = VoiceTake | 'running' | null;

export interface VoiceState {
  take: VoiceTake | null;
  /** The last failure, in English. */
  message: string;
  busy: boolean;
  /** The length of the recording that runs or is being made ready; null while there is none. */
  seconds: number | null;
}

/** One recorder from its first take until its host goes away. `silence` stops whatever the app is playing. */
export function createVoiceSession(initial: VoiceTake | null, silence: () => void) {
  const store = createStore<VoiceState>({ take: initial, message: '', busy: false, seconds: null });
  const update = store.patch;
  const backToPlayback = () => setAudioMode(PLAYBACK_AUDIO_MODE).catch(() => {});

  /** There while the session is open. */
  let recorder: Recorder | undefined;
  let attempt = 0;
  let running: { startedAt: number; limitMs: number; ticks: ReturnType<typeof setInterval> } | undefined;

  /** Gives the length of the recording to the first who reports its end: the button, or the recorder itself. */
  function endRun(): number | undefined {
    if (!running) return undefined;
    const { startedAt, limitMs, ticks } = running;
    running = undefined;
    hushForRecording(false);
    clearInterval(ticks);
    return Math.min(limitMs, Date.now() - startedAt);
  }

  async function finish(file: () => Promise<string | null> | string): Promise<void> {
    const durationMs = endRun();
    if (durationMs === undefined) return;
    update({ busy: true });
    try {
      const uri = await file();
      await backToPlayback();
      if (durationMs < SHORTEST_MS) throw new Error('Record a little longer.');
      if (!uri) throw new Error('Recording was interrupted.');
      if (recorder) update({ take: { uri: await polishVoice(uri), durationMs } });
    } catch (failure) {
      backToPlayback();
      update({ message: failureMessage(failure, 'Could not prepare this recording.') });
    } finally {
      update({ busy: false, seconds: null });
    }
  }

  function interrupted(message: string | null): void {
    if (endRun() === undefined) return;
    backToPlayback();
    update({ seconds: null, message: message || 'Recording was interrupted.' });
  }

  async function start(limitSeconds: number): Promise<void> {
    const device = recorder;
    if (!device || running || store.get().busy || !isActive()) return;
    update({ busy: true });
    let mine = attempt;
    const current = () => mine === attempt && recorder === device && isActive();
    let switched = false;
    try {
      const allowed = await askForMicrophone();
      // The system's own question puts the app in the background for a moment; that is no leaving.
      mine = attempt;
      if (!current()) return;
      if (!allowed) throw new Error('Microphone access is needed to record.');
      silence();
      await setAudioMode(RECORDING_AUDIO_MODE);
      switched = true;
      if (!current()) return;
      await device.prepare();
      if (!current()) return void (await device.stop().catch(() => {}));
      device.record(limitSeconds);
      hushForRecording(true);
      const tick = () => {
        const seconds = Math.floor(device.recordedMs() / 1000);
        if (seconds > (store.get().seconds ?? 0)) update({ seconds });
      };
      running = { startedAt: Date.now(), limitMs: limitSeconds * 1000, ticks: setInterval(tick, TICK_MS) };
      update({ take: null, message: '', seconds: 0 });
    } catch (failure) {
      if (current()) update({ message: failureMessage(failure, 'Could not start recording.') });
    } finally {
      if (switched && !running) backToPlayback();
      update({ busy: false });
    }
  }

  const stop = (device = recorder) => finish(() => device?.stop() ?? Promise.resolve(null));

  /** Takes the recorder; what it gives back closes the session and drops a recording that still runs. */
  function open(): () => void {
    const device = createRecorder({ onFinished: (uri) => finish(() => uri), onFailed: interrupted });
    recorder = device;
    const stopListening = onActiveChange((active) => {
      if (active) return;
      attempt += 1;
      stop();
    });
    return () => {
      recorder = undefined;
      stopListening();
      silence();
      stop(device).finally(device.release);
    };
  }

  return { store, open, start, stop: () => stop() };
}
