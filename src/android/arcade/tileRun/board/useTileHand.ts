/*
 * Joins the turn's draft, the rack's slots and the drop targets into the gestures of one board. A
 * tap or drop is first checked against whose turn it is and whether the player has melded, then
 * changes either the draft or only the rack's order. The `hand` goes to the tiles, while the refs
 * let it reach the canvas and the ghost without a render.
 */
import { useRef, useState } from 'react';
import { useLatest } from '@/core/latest';
import type { Point } from '@/platform/geometryTypes';
import type { ArcadeRoom } from '../../table/room';
import type { TileRunTile } from '../sets';
import type { TileRunView } from '../view';
import { canJoin, canReturn, holds, onlySetFor } from './draft';
import type { Canvas } from './TableCanvas';
import type { Ghost, TileHand } from './Tile';
import { useDropTargets } from './useDropTargets';
import { useRack } from './useRack';
import { useTurnDraft } from './useTurnDraft';

/** The viewer's turn and rack, and what a tap on a tile or its drop does to them. */
export function useTileHand(table: ArcadeRoom<TileRunView>, busy: boolean) {
  const turn = useTurnDraft(table);
  const { draft, selected } = turn;
  const rack = useRack(draft.rack);
  const { register, under } = useDropTargets();
  const canvas = useRef<Canvas>(null);
  const ghost = useRef<Ghost>(null);

  const { state, mySeat } = table;
  const auto = mySeat !== null && (table.autoPlaySeats?.includes(mySeat) ?? false);
  const enabled = table.isMyTurn && mySeat !== null && !busy && !auto;
  const melded = mySeat !== null && state.hasMelded[mySeat] === true;
  // Asks about the rack at the turn's start, so a tile already laid out in the draft still counts
  // as the player's own.
  const isOwn = (id: string) => canReturn(state, id);
  const inRack = (id: string) => holds(draft.rack, id);
  /** Before the first meld only the player's own tiles move. */
  const mayMove = (id: string) => enabled && (melded || isOwn(id));

  const tap = useLatest((tile: TileRunTile) => {
    if (!mayMove(tile.id)) return;
    const taker = inRack(tile.id) && selected.length === 0 && onlySetFor(draft, tile, state, melded);
    if (taker) turn.move([tile.id], { set: taker.id });
    else turn.flip(tile.id);
  });

  const drop = useLatest(async (tile: TileRunTile, at: Point) => {
    const { id } = tile;
    const target = await under(at);
    if (!target) return;
    // Comes before the `mayMove` check, so that the rack can be rearranged outside the player's
    // turn too.
    if ('slot' in target && inRack(id)) return rack.put(id, target.slot);
    if (!mayMove(id)) return;
    if ('floor' in target) {
      // The canvas learns the point before the new set appears, since `place` heeds a drop only
      // for a set that has no position yet.
      canvas.current?.dropAt(id, target.floor);
      turn.move([id], 'new');
    } else if ('set' in target) {
      if (canJoin(draft, target.set, tile, state, melded)) turn.move([id], target);
    } else if (isOwn(id)) turn.move([id], 'rack');
  });

  // Made once and kept, so `tap` and `drop` must not be plain closures: those would go on seeing
  // the first render's draft.
  const [hand] = useState<TileHand>({
    tap,
    drop,
    carry: (tile, at) => ghost.current?.follow(tile, at),
    letGo: () => ghost.current?.hide(),
  });

  return { turn, rack, auto, enabled, melded, isOwn, inRack, mayMove, hand, register, canvas, ghost };
}
