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
  /** Before the game begins anew by itself: what was played until then counts, and so will what follows. */
  onRestart(): void;
}

/** What a page that does not scroll needs of the window's height besides its board. */
const AROUND_BOARD = 440;
const SMALLEST_CELL = 4;

/** The largest cell with which so many rows fit such a page. However short the window, there is a board. */
export const fittedCell = (windowHeight: number, rows: number): number =>
  Math.max(SMALLEST_CELL, (windowHeight - AROUND_BOARD) / rows);
