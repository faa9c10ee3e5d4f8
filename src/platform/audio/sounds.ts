import { type AudioSource, createAudioPlayer } from 'expo-audio';

export type SoundFile = AudioSource;

/** A short sound that starts from its beginning whenever it is called. */
export function loadSound(file: SoundFile): () => void {
  const player = createAudioPlayer(file);
  return () => {
    player.seekTo(0).catch(() => {});
    player.play();
  };
}
