import { files } from '../storage/files.web';
import type { AudioMode, AudioPlayer } from './audioTypes';

export type { AudioMode, AudioPlayer, AudioStatus } from './audioTypes';

/** A browser has no audio modes. */
export async function setAudioMode(_mode: AudioMode): Promise<void> {}

/** One player, empty at first, whose status is refreshed at the interval given (milliseconds). */
export function createPlayer(interval: number): AudioPlayer {
  const sound = new Audio();
  sound.preservesPitch = true;
  const listeners = new Set<() => void>();
  const report = () => {
    for (const listener of [...listeners]) listener();
  };
  const events = ['play', 'pause', 'ended', 'durationchange', 'seeked', 'emptied', 'error'];
  for (const event of events) sound.addEventListener(event, report);
  const timer = setInterval(() => {
    if (!sound.paused) report();
  }, interval);

  let source = '';
  let rate = 1;
  // A kept file is read before it can play; what is asked for meanwhile happens then.
  let loading: Promise<void> = Promise.resolve();
  let wanted = false;
  return {
    status: () => ({
      // What did not load counts as playing to the browser.
      playing: !sound.paused && !sound.ended && !sound.error,
      seconds: sound.currentTime,
      duration: Number.isFinite(sound.duration) ? sound.duration : 0,
      finished: sound.ended,
      failed: sound.error !== null,
    }),
    replace(next) {
      source = next;
      sound.removeAttribute('src');
      sound.load();
      loading = files.shown(next).then(
        (address) => {
          if (source !== next) return;
          sound.src = address;
          sound.playbackRate = rate;
        },
        () => {},
      );
    },
    play() {
      wanted = true;
      const asked = source;
      void loading.then(() => {
        if (wanted && source === asked) sound.play().catch(() => {});
      });
    },
    pause() {
      wanted = false;
      sound.pause();
    },
    rest() {
      wanted = false;
      source = '';
      sound.removeAttribute('src');
      sound.load();
    },
    seek(seconds) {
      sound.currentTime = seconds;
    },
    setRate(next) {
      rate = next;
      sound.playbackRate = next;
    },
    onStatus(listener) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    release() {
      clearInterval(timer);
      sound.pause();
      sound.removeAttribute('src');
      listeners.clear();
    },
  };
}
