export type SoundFile = string;

export function loadSound(file: SoundFile, volume = 1): () => void {
  const player = new Audio(file);
  player.volume = volume;
  return () => {
    player.currentTime = 0;
    // Refused until the reader has touched the page.
    player.play().catch(() => {});
  };
}

export function loadLoop(file: SoundFile, volume: number) {
  const player = new Audio(file);
  player.loop = true;
  player.volume = volume;
  return {
    async start(): Promise<void> {
      player.currentTime = 0;
      await player.play().catch((error: DOMException) => {
        // Being stopped before the first note is no failure.
        if (error.name !== 'AbortError') throw error;
      });
    },
    stop: () => player.pause(),
  };
}
