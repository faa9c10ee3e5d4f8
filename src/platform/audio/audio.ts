import {
  createAudioPlayer,
  type AudioPlayer as Player,
  setAudioModeAsync,
  setIsAudioActiveAsync,
} from 'expo-audio';
import { NativeModules } from 'react-native';
import { createEvent } from '../event';
import { onActiveChange } from '../system/appState';
import type { AudioMode, AudioPlayer } from './audioTypes';
import { onUnplugged } from './unplugged';

export type { AudioMode, AudioPlayer, AudioStatus } from './audioTypes';

let heldMode: AudioMode | undefined;
let interrupts = false;
let isDue = false;

/**
 * The mode is one for all players, and every call sets all of it: the loudspeaker too, which until Android 11 a phone call
 * would follow. So it waits for the end of one.
 */
async function applyMode(): Promise<void> {
  isDue = NativeModules.ZembDevice.isInCall();
  if (isDue) return;
  await setAudioModeAsync({ ...heldMode, interruptionMode: interrupts ? 'doNotMix' : 'mixWithOthers' });
}
onActiveChange((active) => {
  if (active && isDue) applyMode().catch(() => {});
});

export function setAudioMode(mode: AudioMode): Promise<void> {
  heldMode = mode;
  return applyMode();
}

/** Other apps' music gives way to a voice note or a song, and never to the sounds of the interface. */
async function interruptOthers(wanted: boolean): Promise<void> {
  if (!wanted && !interrupts && !isDue) return;
  interrupts = wanted;
  await applyMode().catch(() => {});
}

/**
 * The library lets other apps' music go on when a sound of its own ends: after one that has not begun, only so. Both calls
 * are made at once, for what is played in between stays silent.
 */
function letOthersGoOn(): void {
  for (const active of [false, true]) setIsAudioActiveAsync(active).catch(() => {});
}

/**
 * One player, empty at first, whose status is refreshed at the interval given (milliseconds). The phone hands the buttons
 * of its headphones to whatever last had a player, so there is none once the app is left.
 */
export function createPlayer(interval: number): AudioPlayer {
  let player: Player | undefined;
  const told = createEvent();
  /** As it was told last: asking the player itself waits for the thread that draws. */
  let seconds = 0;
  let duration = 0;
  let finished = false;
  let failed = false;
  let heard = false;
  /** For the network, at its beginning or in the middle. */
  let waits = false;
  /** False once somebody has asked for silence. */
  let wanted = false;
  /** The start that waits for the mode to be set. */
  let starting: object | undefined;
  const giveWay = () => {
    starting = undefined;
    if (interrupts && !heard) letOthersGoOn();
    void interruptOthers(false);
  };
  function made(): Player {
    const fresh = createAudioPlayer(null, { updateInterval: interval });
    fresh.addListener('playbackStatusUpdate', (status) => {
      seconds = status.currentTime;
      duration = status.duration;
      if (status.didJustFinish) finished = true;
      else if (status.playing) finished = false;
      if (status.error) failed = true;
      const waited = waits;
      waits = status.isBuffering;
      // Meanwhile the library has let other apps' music go on.
      if (waited && !waits && status.playing) player?.play();
      if ((heard || status.error) && !status.playing && !starting) giveWay();
      heard = status.playing;
      // The phone pauses a sound for a call, and plays on after it, whatever has happened since.
      if (heard && !wanted) player?.pause();
      told.tell();
    });
    return fresh;
  }
  function pause() {
    wanted = false;
    player?.pause();
    giveWay();
    // One that waits tells of no pause.
    told.tell();
  }
  function rest() {
    pause();
    player?.remove();
    player?.release();
    player = undefined;
    heard = false;
    waits = false;
  }
  const endings = [onUnplugged(pause), onActiveChange((active) => active || rest())];
  return {
    status: () => ({
      playing: starting !== undefined || (wanted && (heard || waits)),
      seconds,
      duration,
      finished,
      failed,
    }),
    replace(source) {
      seconds = 0;
      duration = 0;
      finished = false;
      failed = false;
      player ??= made();
      player.replace(source);
    },
    async play() {
      const start = {};
      starting = start;
      wanted = true;
      await interruptOthers(true);
      if (starting !== start) return;
      starting = undefined;
      player?.play();
    },
    pause,
    seek: (seconds) => void player?.seekTo(seconds).catch(() => {}),
    setRate(rate) {
      if (!player) return;
      player.shouldCorrectPitch = true;
      player.setPlaybackRate(rate, 'high');
    },
    onStatus: told.on,
    release() {
      for (const end of endings) end();
      rest();
    },
  };
}
