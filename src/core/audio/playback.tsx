import { usePathname } from 'expo-router';
import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import { createPlayer, setAudioMode } from '@/platform/audio/audio';
import { onActiveChange } from '@/platform/system/appState';
import { keepAwake } from '@/platform/system/keepAwake';
import { createPlayback, type PlaybackStatus } from './playbackStore';
import { PLAYBACK_AUDIO_MODE } from './voice';

export interface PlaybackState extends PlaybackStatus {
  search(): () => boolean;
  toggle(id: string, source: string): void;
  cycleRate(): void;
  stop(id?: string): void;
}

const nothing = () => {};
const PlaybackContext = createContext<PlaybackState>({
  id: null,
  playing: false,
  seconds: 0,
  duration: 0,
  rate: 1,
  search: () => () => false,
  toggle: nothing,
  cycleRate: nothing,
  stop: nothing,
});

/** Owns the player that every voice note and song preview shares. Leaving a screen or the app silences it. */
export function AudioPlaybackProvider({ children }: { children: ReactNode }) {
  const [playback] = useState(() => createPlayback(createPlayer(200)));
  const path = usePathname();

  // biome-ignore lint/correctness/useExhaustiveDependencies: the path is what silences the player
  useEffect(() => () => playback.operations.stop(), [path, playback]);

  useEffect(() => {
    setAudioMode(PLAYBACK_AUDIO_MODE).catch(() => {});
    const stopListening = onActiveChange((active) => {
      if (!active) playback.operations.stop();
    });
    return () => {
      stopListening();
      playback.release();
    };
  }, [playback]);

  const status = playback.store.use();
  // Nobody touches the screen meanwhile, and once it goes off the app is left.
  useEffect(() => (status.playing ? keepAwake() : undefined), [status.playing]);
  const value = useMemo(() => ({ ...status, ...playback.operations }), [status, playback]);
  return <PlaybackContext value={value}>{children}</PlaybackContext>;
}

export const usePlayback = (): PlaybackState => useContext(PlaybackContext);
