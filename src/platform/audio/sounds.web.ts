export type SoundFile = string;

export function loadSound(file: SoundFile): () => void {
  const player = new Audio(file);
  return () => {
    player.currentTime = 0;
    // Refused until the reader has touched the page.
    player.play().catch(() => {});
  };
}
