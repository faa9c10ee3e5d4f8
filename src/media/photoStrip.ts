const LOWEST = 44;
/** A photo that fills the strip is cropped when it is taller than this. */
const TALLEST_FILLED = 0.8;

/** The height of a strip of photos, given the current one's width divided by its height once known. */
export function stripHeight(
  width: number,
  ratio: number | undefined,
  fill: boolean,
  maxHeight: number,
): number {
  const shown = fill ? Math.max(TALLEST_FILLED, ratio ?? 1) : (ratio ?? 4 / 3);
  return Math.min(maxHeight, Math.max(LOWEST, width / shown));
}

export const isSameRatio = (one: number, other = 0): boolean => Math.abs(one - other) < 0.005 * one;

/** The page nearest to where the pager rests; pagers that run from the right count below zero. */
export const pageAt = (offset: number, width: number, count: number): number =>
  Math.min(count - 1, Math.round(Math.abs(offset) / Math.max(width, 1)));
