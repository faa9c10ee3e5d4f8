import { useState } from 'react';
import type { TileRunTile } from '../sets';
import { idsOf } from './draft';
import { movedTo, placeInRows, type RackOrder, reconcile, sortedSlots } from './rackSlots';

/** The rack as the player keeps it: sorted, or by hand from the moment a tile is put into another slot. */
export function useRack(tiles: TileRunTile[]) {
  const ids = idsOf(tiles);
  const [order, sort] = useState<RackOrder>('manual');
  const [manual, setManual] = useState(() => ({ ids: ids.join(), slots: placeInRows(ids) }));
  if (manual.ids !== ids.join()) setManual({ ids: ids.join(), slots: reconcile(manual.slots, ids) });
  const slots = order === 'manual' ? manual.slots : sortedSlots(tiles, order);

  function put(id: string, slot: number) {
    if (slot in slots) return;
    sort('manual');
    setManual({ ids: ids.join(), slots: movedTo(slots, id, slot) });
  }

  return { order, sort, slots, put };
}
