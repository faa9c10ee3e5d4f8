import { type AudioSource, createAudioPlayer } from 'expo-audio';

export type SoundFile = AudioSource;

/** A short sound that starts from its beginning whenever it is called. */
export function loadSound(file: SoundFile, volume = 1): () => void {
  const player = createAudioPlayer(file);
  player.volume = volume;
  return () => {
    player.seekTo(0).catch(() => {});
    player.play();
  };
}

/** Music that goes round and round, each time from its beginning. */
export function loadLoop(file: SoundFile, volume: number) {
  const player = createAudioPlayer(file);
  player.loop = true;
  player.volume = volume;
  return {
    async start(): Promise<void> {
      player.seekTo(0).catch(() => {});
      player.play();
    },
    stop: () => player.pause(),
  };
}
