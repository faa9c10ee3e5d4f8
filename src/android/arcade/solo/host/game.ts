import type { Difficulty } from '../../difficulty';

/** What the host hands to every game. A new game is a new mount: no game resets itself for the host. */
export interface SoloGameProps {
  difficulty: Difficulty;
  width: number;
  /** 1 for a game without a campaign. */
  startLevel: number;
  /** At the start and after every change, and before the win or the clear that came with it. */
  onScore(score: number): void;
  onWin(): void;
  onClear(level: number, stars?: number): void;
}

/** Seconds as "m:ss". */
export const clock = (seconds: number): string =>
  `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
