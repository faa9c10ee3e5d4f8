// Where the tokens of pile and dock are drawn. Both share one plane, so that a picked token flies down.
import type { Point } from '@/platform/geometryTypes';
import { covered, DOCK, RADIUS, type TrioState } from './rules';

/** The chips, the goals and the dock. */
const AROUND_BOARD = 216;
/** On a flatter board the outermost tokens would stick out of it. */
const LEAST_ASPECT = 0.57;

export const DOCK_HEIGHT = 48;
const DOCK_GAP = 10;
const SLOT_GAP = 4;
const DOCKED_SIZE = 36;

export const boardHeight = (width: number, gameHeight: number): number =>
  Math.round(Math.max(LEAST_ASPECT * width, Math.min(1.2 * width, gameHeight - AROUND_BOARD)));

export const tokenSize = (width: number): number => 2 * RADIUS * width;

export function dockSlot(slot: number, width: number, height: number) {
  const slotWidth = (width - SLOT_GAP * (DOCK - 1)) / DOCK;
  return {
    left: slot * (slotWidth + SLOT_GAP),
    top: height + DOCK_GAP,
    width: slotWidth,
    height: DOCK_HEIGHT,
  };
}

export interface TokenPlace {
  id: number;
  kind: number;
  /** Its middle. */
  x: number;
  y: number;
  size: number;
  /** A higher one is drawn over a lower one. */
  order: number;
  lies: 'free' | 'covered' | 'docked';
}

/** In the order of their ids, so that each token keeps its view. */
export function placesOf(
  { pile, dock }: Pick<TrioState, 'pile' | 'dock'>,
  width: number,
  height: number,
): TokenPlace[] {
  const piled = [...pile]
    .sort((one, other) => one.layer - other.layer)
    .map((token, order): TokenPlace => {
      const lies = covered(pile, token, height / width) ? 'covered' : 'free';
      const { id, kind, x, y } = token;
      return { id, kind, x: x * width, y: y * height, size: tokenSize(width), order, lies };
    });
  const docked = dock.map(({ id, kind }, slot): TokenPlace => {
    const { left, top, ...box } = dockSlot(slot, width, height);
    const [x, y] = [left + box.width / 2, top + box.height / 2];
    return { id, kind, x, y, size: DOCKED_SIZE, order: pile.length + slot, lies: 'docked' };
  });
  return [...piled, ...docked].sort((one, other) => one.id - other.id);
}

/**
 * The token that a finger picks: the top one where it came down, if that is free. A hurried thumb slides a little, often over
 * the token's edge. Who wants to scroll the page slides further.
 */
export function tokenPicked(
  { x, y }: Point,
  lifted: Point,
  places: readonly TokenPlace[],
): TokenPlace | undefined {
  const [top] = places
    .filter((place) => Math.max(Math.abs(place.x - x), Math.abs(place.y - y)) <= place.size / 2)
    .sort((one, other) => other.order - one.order);
  const slid = Math.hypot(lifted.x - x, lifted.y - y);
  return top?.lies === 'free' && slid < top.size / 2 ? top : undefined;
}
