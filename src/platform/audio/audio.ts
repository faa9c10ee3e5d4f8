import { createAudioPlayer, type AudioPlayer as Player, setAudioModeAsync } from 'expo-audio';
import { NativeModules } from 'react-native';
import { createEvent, endingAll } from '../event';
import { onActiveChange, onLeave } from '../system/appState';
import { onPlayedOver, playAlone } from './alone';
import type { AudioMode, AudioPlayer } from './audioTypes';
import { onUnplugged } from './unplugged';

export type { AudioMode, AudioPlayer, AudioStatus } from './audioTypes';

/** What waits for the end of a phone call. */
let due: AudioMode | undefined;

/** With every mode the library also switches the loudspeaker on, which until Android 11 a phone call would follow. */
export async function setAudioMode(mode: AudioMode): Promise<void> {
  due = NativeModules.ZembDevice.isInCall() ? mode : undefined;
  if (!due) await setAudioModeAsync({ ...mode, interruptionMode: 'mixWithOthers' });
}

async function catchUp(): Promise<void> {
  if (due) await setAudioMode(due).catch(() => {});
}
onActiveChange((active) => active && catchUp());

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
  function made(): Player {
    const fresh = createAudioPlayer(null, { updateInterval: interval });
    fresh.addListener('playbackStatusUpdate', (status) => {
      seconds = status.currentTime;
      duration = status.duration;
      if (status.didJustFinish) finished = true;
      else if (status.playing) finished = false;
      if (status.error) failed = true;
      if (status.didJustFinish || status.error) playAlone('note', false);
      waits = status.isBuffering;
      heard = status.playing;
      told.tell();
    });
    return fresh;
  }
  function pause() {
    wanted = false;
    player?.pause();
    playAlone('note', false);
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
  const playedOver = (change: number) => {
    if (change === -1) pause();
    else if (change < 0) player?.pause();
    else if (wanted) player?.play();
  };
  const release = endingAll(onUnplugged(pause), onPlayedOver('note', playedOver), onLeave(rest), rest);
  return {
    status: () => ({
      playing: wanted && (heard || waits),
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
      wanted = true;
      await catchUp();
      if (!wanted) return;
      playAlone('note', true);
      player?.play();
    },
    pause,
    rest,
    seek: (seconds) => void player?.seekTo(seconds).catch(() => {}),
    setRate(rate) {
      if (!player) return;
      player.shouldCorrectPitch = true;
      player.setPlaybackRate(rate, 'high');
    },
    onStatus: told.on,
    release,
  };
}
