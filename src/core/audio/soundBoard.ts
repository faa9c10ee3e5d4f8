import { loadSound, type SoundFile } from '@/platform/audio/sounds';

/** Plays short sounds by name, each from its beginning. A player is made when its sound is first wanted, and kept. */
export function soundBoard<Name extends string>(
  files: Record<Name, SoundFile>,
  volume?: number,
): (name: Name) => void {
  const players = new Map<Name, () => void>();
  return (name) => {
    try {
      const play = players.get(name) ?? loadSound(files[name], volume);
      players.set(name, play);
      play();
    } catch {
      // Nobody misses a sound.
    }
  };
}
