// Where the sets lie in the world: packed in rows, or each where it was put. `tile` is a table tile's width.

import { clamp } from '@/core/clamp';
import type { Point } from '@/platform/geometryTypes';
import type { TileRunSet } from '../rules';
import { holds, idsOf } from './draft';
import { TILE_SHAPE, WORLD } from './world';

/** The top left corner of each set, by its id. */
export type Positions = Record<string, Point>;

export interface SetLayout {
  positions: Positions;
  /** The tiles that each set had when it was placed. */
  tiles: Record<string, string[]>;
}

/** A tile that was let go over the bare table. */
export interface PendingDrop {
  tileId: string;
  point: Point;
}

const CORNER: Point = { x: 8, y: 16 };
const RIGHT = WORLD.width - 8;
const BOTTOM = WORLD.height - 8;
const NARROWEST = 240;

export const setWidth = (tiles: number, tile: number): number => Math.max(1, tiles) * (tile + 2) + 18;
export const setHeight = (tile: number): number => TILE_SHAPE * tile + 8;
const gapOf = (tile: number) => Math.max(14, 0.55 * tile);
const rowOf = (tile: number) => TILE_SHAPE * tile + 14;

const clampPoint = ({ x, y }: Point, width: number, tile: number): Point => ({
  x: clamp(x, CORNER.x, RIGHT - width),
  y: clamp(y, CORNER.y, BOTTOM - setHeight(tile)),
});

function inRows(sets: TileRunSet[], tile: number, limit: number): Positions | null {
  const positions: Positions = {};
  let { x, y } = CORNER;
  for (const { id, tiles } of sets) {
    const width = setWidth(tiles.length, tile);
    if (x > CORNER.x && x + width > limit) [x, y] = [CORNER.x, y + rowOf(tile)];
    if (y + setHeight(tile) > BOTTOM) return null;
    positions[id] = { x, y };
    x += width + gapOf(tile);
  }
  return positions;
}

/** Row after row, as wide as the canvas, or as the world when they would run out of its bottom. */
export const packed = (sets: TileRunSet[], tile: number, width: number): Positions =>
  inRows(sets, tile, Math.max(NARROWEST, width)) ?? inRows(sets, tile, RIGHT) ?? {};

type Placed = Point & { width: number };

/** Pushes a set to the right until nothing is in its way. Null when that takes it out of the world. */
function cleared(set: Placed, placed: Placed[], tile: number): Placed | null {
  const gap = gapOf(tile);
  const obstacle = placed.find(
    ({ x, y, width }) =>
      set.x < x + width + gap && x < set.x + set.width + gap && Math.abs(set.y - y) < TILE_SHAPE * tile + 12,
  );
  if (obstacle) return cleared({ ...set, x: obstacle.x + obstacle.width + gap + 1 }, placed, tile);
  return set.x + set.width <= RIGHT ? set : null;
}

/** In sight if it can be. */
function firstFree(width: number, placed: Placed[], tile: number, canvas: number): Placed {
  let beyond: Placed | null = null;
  for (let { y } = CORNER; y + setHeight(tile) <= BOTTOM; y += rowOf(tile)) {
    const free = cleared({ x: CORNER.x, y, width }, placed, tile);
    if (free && free.x + width <= Math.max(NARROWEST, canvas)) return free;
    beyond ??= free;
  }
  return beyond ?? { ...CORNER, width };
}

/** A set keeps its place, and a renamed one inherits that of the old set with which it shares the most tiles. */
function wishesOf(previous: SetLayout, sets: TileRunSet[], dropped: TileRunSet | undefined) {
  const vacant = new Set(Object.keys(previous.positions).filter((old) => !sets.some(({ id }) => id === old)));
  return sets.map((set): Point | undefined => {
    if (previous.positions[set.id] || set === dropped) return previous.positions[set.id];
    const shared = (old: string) => previous.tiles[old].filter((id) => holds(set.tiles, id)).length;
    const [heir] = [...vacant].filter(shared).sort((one, other) => shared(other) - shared(one));
    vacant.delete(heir);
    return previous.positions[heir];
  });
}

/** Lays the sets out without overlap. The one that was just dropped or moved stays put, and the others give way. */
export function place(
  previous: SetLayout,
  sets: TileRunSet[],
  tile: number,
  width: number,
  drop?: PendingDrop | null,
  movedId?: string,
): SetLayout {
  const dropped = drop
    ? sets.find(({ id, tiles }) => !previous.positions[id] && holds(tiles, drop.tileId))
    : undefined;
  const wishes = wishesOf(previous, sets, dropped);
  const queue = sets
    .map((set, at) => {
      const wish = set === dropped ? drop?.point : wishes[at];
      return { set, wish, rank: set.id === (dropped?.id ?? movedId) ? 0 : wish ? 1 : 2 };
    })
    .sort((a, b) => a.rank - b.rank || (a.wish && b.wish ? a.wish.y - b.wish.y || a.wish.x - b.wish.x : 0));

  const placed: Placed[] = [];
  const layout: SetLayout = { positions: {}, tiles: {} };
  for (const { set, wish } of queue) {
    const wide = setWidth(set.tiles.length, tile);
    const wished = wish && cleared({ ...clampPoint(wish, wide, tile), width: wide }, placed, tile);
    const at = wished ?? firstFree(wide, placed, tile, width);
    placed.push(at);
    layout.positions[set.id] = { x: at.x, y: at.y };
    layout.tiles[set.id] = idsOf(set.tiles);
  }
  return layout;
}
