import { createStore } from '@/core/store';
import { createCalls } from '@/core/wanted';
import type { AudioPlayer } from '@/platform/audio/audio';
import { nextPlaybackRate } from './voice';

export interface PlaybackStatus {
  /** The caller's name for the loaded sound. */
  id: string | null;
  playing: boolean;
  seconds: number;
  duration: number;
  rate: number;
}

/** Whoever hears voice notes at double speed wants no song so. */
const isSong = (id: string | null) => id?.startsWith('song:');

/** One sound at a time: starting another one takes the player over. */
export function createPlayback(player: AudioPlayer) {
  const store = createStore<PlaybackStatus>({ id: null, playing: false, seconds: 0, duration: 0, rate: 1 });
  const { get, patch } = store;
  const searches = createCalls();

  const applyRate = () => {
    try {
      player.setRate(isSong(get().id) ? 1 : get().rate);
    } catch {
      // The sound then plays at the speed it has.
    }
  };

  const stopReports = player.onStatus(() => {
    const { playing, seconds, duration } = player.status();
    patch({ playing, seconds, duration });
  });

  return {
    store,
    operations: {
      /**
       * For a sound that is still to be found. Gives the question whether it may start: no more once the reader has
       * left the screen, or has started or looked for another one.
       */
      search: searches.begin,

      /** Starts a sound; the loaded one is paused, taken up again, or played anew once it has ended or failed. */
      toggle(id: string, source: string): void {
        searches.drop();
        const { playing, seconds, duration, finished, failed } = player.status();
        if (id !== get().id || failed) {
          player.pause();
          player.replace(source);
          patch({ id, playing: false, seconds: 0, duration: 0 });
        } else if (playing) {
          player.pause();
          return;
        } else if (finished || (duration > 0 && seconds >= duration)) {
          player.seek(0);
        }
        applyRate();
        player.play();
      },

      cycleRate(): void {
        patch({ rate: nextPlaybackRate(get().rate) });
        applyRate();
      },

      /** Stops and forgets the loaded sound, or only the one named. */
      stop(id?: string): void {
        if (id !== undefined && id !== get().id) return;
        searches.drop();
        player.rest();
        patch({ id: null, playing: false });
      },
    },
    release(): void {
      stopReports();
      player.release();
    },
  };
}
