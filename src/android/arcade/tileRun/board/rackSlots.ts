// Where the tiles stand in the rack's two rows. Even slots run along the upper row, odd ones along the lower.
import type { TileRunTile } from '../sets';
import { byColor, byValue, idsOf } from './draft';

/** The id of the tile in each slot that has one. */
export type RackSlots = Record<number, string>;

export type RackOrder = 'manual' | 'runs' | 'groups';

const FEWEST_COLUMNS = 13;

/** The first half in the upper row, the rest in the lower. */
export function placeInRows(ids: string[]): RackSlots {
  const upper = Math.ceil(ids.length / 2);
  return Object.fromEntries(ids.map((id, at) => [at < upper ? 2 * at : 2 * (at - upper) + 1, id]));
}

const keeping = (slots: RackSlots, kept: (id: string) => boolean): RackSlots =>
  Object.fromEntries(Object.entries(slots).filter(([, id]) => kept(id)));

/** Tiles that are still there keep their slots, and new ones fill the lowest gaps. */
export function reconcile(previous: RackSlots, ids: string[]): RackSlots {
  const slots = keeping(previous, (id) => ids.includes(id));
  const placed = Object.values(slots);
  if (placed.length === 0) return placeInRows(ids);
  let free = 0;
  for (const id of ids.filter((each) => !placed.includes(each))) {
    while (free in slots) free += 1;
    slots[free] = id;
  }
  return slots;
}

export const movedTo = (slots: RackSlots, id: string, slot: number): RackSlots => ({
  ...keeping(slots, (other) => other !== id),
  [slot]: id,
});

export function sortedSlots(rack: TileRunTile[], order: 'runs' | 'groups'): RackSlots {
  const [first, second] = order === 'groups' ? [byValue, byColor] : [byColor, byValue];
  const sorted = [...rack].sort(
    (a, b) => Number(a.isJoker) - Number(b.isJoker) || first(a, b) || second(a, b),
  );
  return placeInRows(idsOf(sorted));
}

export const rackColumns = (slots: RackSlots): number =>
  Math.max(FEWEST_COLUMNS, ...Object.keys(slots).map((slot) => Math.floor(Number(slot) / 2) + 1));
