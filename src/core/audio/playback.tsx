import { usePathname } from 'expo-router';
import { createContext, type ReactNode, useContext, useEffect, useState, useSyncExternalStore } from 'react';
import { createStore } from '@/core/store';
import { createPlayer, setAudioMode } from '@/platform/audio/audio';
import { endingAll } from '@/platform/event';
import { onLeave } from '@/platform/system/appState';
import { keepAwake } from '@/platform/system/keepAwake';
import { createPlayback, type PlaybackStatus } from './playbackStore';
import { PLAYBACK_AUDIO_MODE, VOICE_PLAYBACK_RATES } from './voice';

type Playback = Pick<ReturnType<typeof createPlayback>, 'store' | 'operations'>;

/** What is told of all sounds but the loaded one. */
const AT_REST = VOICE_PLAYBACK_RATES.map((rate) => ({
  id: null,
  playing: false,
  seconds: 0,
  duration: 0,
  rate,
}));
const nothing = () => {};
const PlaybackContext = createContext<Playback>({
  store: createStore<PlaybackStatus>(AT_REST[0]),
  operations: { search: () => () => false, toggle: nothing, cycleRate: nothing, stop: nothing },
});

/** Owns the player that every voice note and song preview shares. Leaving a screen or the app silences it. */
export function AudioPlaybackProvider({ children }: { children: ReactNode }) {
  const [playback] = useState(() => createPlayback(createPlayer(200)));
  const path = usePathname();

  // biome-ignore lint/correctness/useExhaustiveDependencies: the path is what silences the player
  useEffect(() => () => playback.operations.stop(), [path, playback]);

  useEffect(() => {
    setAudioMode(PLAYBACK_AUDIO_MODE).catch(() => {});
    return endingAll(onLeave(playback.operations.stop), playback.release);
  }, [playback]);

  const { playing } = playback.store.use();
  // Nobody touches the screen meanwhile, and once it goes off the app is left.
  useEffect(() => (playing ? keepAwake() : undefined), [playing]);
  return <PlaybackContext value={playback}>{children}</PlaybackContext>;
}

/** Starts and stops sounds. */
export const usePlayer = (): Playback['operations'] => useContext(PlaybackContext).operations;

/** The same, and how the sound of this id plays: its component is drawn anew five times a second, and no other one. */
export function usePlayback(id: string): PlaybackStatus & Playback['operations'] {
  const { store, operations } = useContext(PlaybackContext);
  const status = useSyncExternalStore(store.subscribe, () => {
    const held = store.get();
    return held.id === id ? held : AT_REST[VOICE_PLAYBACK_RATES.indexOf(held.rate)];
  });
  return { ...status, ...operations };
}

/** For what covers the app and is no route: a voice note or song would play on under it, out of reach. */
export function useSilenceBelow(): void {
  const { stop } = usePlayer();
  useEffect(() => stop(), [stop]);
}
