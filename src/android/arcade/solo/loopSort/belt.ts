// Where the belt's blocks are drawn. No rule depends on it.
import type { BeltBlock } from './rules';

export const TRACK_HEIGHT = 210;
/** From the track's edge to the path of the blocks' middles. */
const INSET = 20;
/** How quickly blocks close a gap or make room: the share of the way left is e^(−rate × seconds). */
const SETTLING_RATE = 14;

/** The point so many laps along the path, clockwise from its top left corner. */
export function beltPoint(laps: number, width: number): { x: number; y: number } {
  const [w, h] = [width - 2 * INSET, TRACK_HEIGHT - 2 * INSET];
  const d = (laps - Math.floor(laps)) * 2 * (w + h);
  if (d < w) return { x: INSET + d, y: INSET };
  if (d < w + h) return { x: INSET + w, y: INSET + d - w };
  if (d < 2 * w + h) return { x: INSET + 2 * w + h - d, y: INSET + h };
  return { x: INSET, y: INSET + 2 * (w + h) - d };
}

/** How many laps each block is ahead of the belt's phase, by its id. */
export type Spacing = ReadonlyMap<number, number>;

/** Blocks are spread evenly around the loop. A new one appears in its place; the others slide to theirs. */
export function spaced(belt: readonly BeltBlock[], before: Spacing, seconds: number): Spacing {
  const left = Math.exp(-SETTLING_RATE * seconds);
  return new Map(
    belt.map(({ id }, i) => {
      const place = i / belt.length;
      return [id, place + ((before.get(id) ?? place) - place) * left];
    }),
  );
}
