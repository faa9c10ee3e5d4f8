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

/** A lower window cannot show score and board together: its page scrolls as far as the board. */
export const ROOMY_WINDOW = 760;

/** What the page needs of the window's height besides its board, with the score above it and without. */
const AROUND_ALL = 440;
const AROUND_BOARD = 270;
const SMALLEST_CELL = 4;

/** The largest cell with which so many rows fit the page. However short the window, there is a board. */
export function fittedCell(windowHeight: number, rows: number): number {
  const around = windowHeight < ROOMY_WINDOW ? AROUND_BOARD : AROUND_ALL;
  return Math.max(SMALLEST_CELL, (windowHeight - around) / rows);
}
