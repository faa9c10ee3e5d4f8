import type { Difficulty } from '../../difficulty';

/** What the host hands to every game. A new game is a new mount: no game resets itself for the host. */
export interface SoloGameProps {
  difficulty: Difficulty;
  width: number;
  /** Of this height all of the game is in sight at once: its board takes what its buttons leave. */
  height: number;
  /** 1 for a game without a campaign. */
  startLevel: number;
  /** At the start and after every change, and before the win or the clear that came with it. */
  onScore(score: number): void;
  onWin(): void;
  onClear(level: number, stars?: number): void;
  /** Before the game begins anew by itself: what was played until then counts, and so will what follows. */
  onRestart(): void;
}

/** For the eye, and for the finger that swipes across it; on a still lower page the game scrolls. */
const SMALLEST_CELL = 16;

/** The largest cell with which so many rows fit beside what else the game shows. */
export const fittedCell = (height: number, rows: number): number => Math.max(SMALLEST_CELL, height / rows);
