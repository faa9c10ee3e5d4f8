import type { Seer } from '@/timeline/post';

const ROW = 10;
const SHOWN_SEERS = 19;

export const cellSize = (windowWidth: number): number =>
  Math.min(28, Math.max(16, (windowWidth - 127) / ROW));

/** The cells of the strip: the latest viewers first, empty ones after them, and at the end how many are left out. */
export function seerCells(seers: Seer[], seenCount: number): { shown: Seer[]; empty: number; more: number } {
  const total = Math.max(seenCount, seers.length);
  const shown = seers.slice(-SHOWN_SEERS).reverse();
  const more = total > SHOWN_SEERS ? total - shown.length : 0;
  const cells = total < ROW ? ROW : 2 * ROW;
  return { shown, empty: cells - shown.length - (more ? 1 : 0), more };
}

export const VOTER = { size: 16, gap: 4 };

/** How many of a poll's voters stand in one line of this width; where not all fit, a button takes the last place. */
export function votersInLine(total: number, width: number): number {
  const capacity = Math.max(2, Math.floor((width + VOTER.gap) / (VOTER.size + VOTER.gap)));
  return total <= capacity ? total : capacity - 1;
}
