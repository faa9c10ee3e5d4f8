// The track around the mosaic: 40 places, clockwise from the top left corner.

/** Cells along a side of the mosaic. */
export const GRID = 10;
export const TRACK = 4 * GRID;

const RAYS: readonly (readonly number[])[] = Array.from({ length: TRACK }, (_, position) => {
  const side = Math.floor(position / GRID);
  const along = position % GRID;
  return Array.from({ length: GRID }, (_, depth) => {
    const cells = [
      depth * GRID + along,
      along * GRID + GRID - 1 - depth,
      (GRID - 1 - depth) * GRID + GRID - 1 - along,
      (GRID - 1 - along) * GRID + depth,
    ];
    return cells[side];
  });
});

/** The cells straight ahead of a place on the track, nearest first. */
export const ray = (position: number): readonly number[] => RAYS[position];

/** Between the edge of the board and the mosaic, and between that edge and the middle of the track. */
export const MARGIN = 28;
const LANE = 14;

/** Where a shooter is drawn on a square board of this width. */
export function trackPoint(progress: number, reverse: boolean, width: number): { x: number; y: number } {
  const position = reverse ? TRACK - progress : progress;
  const side = Math.min(3, Math.floor(position / GRID));
  const along = MARGIN + (position - GRID * side) * ((width - 2 * MARGIN) / GRID);
  return [
    { x: along, y: LANE },
    { x: width - LANE, y: along },
    { x: width - along, y: width - LANE },
    { x: LANE, y: width - along },
  ][side];
}
