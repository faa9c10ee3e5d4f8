import { createAudioPlayer, setAudioModeAsync } from 'expo-audio';
import type { AudioMode, AudioPlayer } from './audioTypes';

export type { AudioMode, AudioPlayer, AudioStatus } from './audioTypes';

export const setAudioMode = (mode: AudioMode): Promise<void> => setAudioModeAsync(mode);

/** One player, empty at first, whose status is refreshed at the interval given (milliseconds). */
export function createPlayer(interval: number): AudioPlayer {
  const player = createAudioPlayer(null, { updateInterval: interval });
  let finished = false;
  player.addListener('playbackStatusUpdate', (status) => {
    if (status.didJustFinish) finished = true;
    else if (status.playing) finished = false;
  });
  return {
    status: () => ({
      playing: player.playing,
      seconds: player.currentTime,
      duration: player.duration || 0,
      finished,
    }),
    replace(source) {
      finished = false;
      player.replace(source);
    },
    play: () => player.play(),
    pause: () => player.pause(),
    seek: (seconds) => void player.seekTo(seconds).catch(() => {}),
    setRate(rate) {
      player.shouldCorrectPitch = true;
      player.setPlaybackRate(rate, 'high');
    },
    onStatus(listener) {
      const subscription = player.addListener('playbackStatusUpdate', listener);
      return () => subscription.remove();
    },
    release: () => player.remove(),
  };
}
