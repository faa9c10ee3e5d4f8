import { clamp } from '@/core/clamp';

/** A view's place in the window. */
export interface AnchorRect {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface MenuPlacement {
  left: number;
  width: number;
  /** Where the arrow's centre stands, from the card's left edge. */
  arrow: number;
  upward: boolean;
  /** Distance from the window's bottom when the menu opens upward, else from its top. */
  offset: number;
  maxHeight: number;
}

/** From the window's edges. */
export const EDGE = 16;
const ARROW_GAP = 14;
const ITEM = 44;
const MAX_WIDTH = 300;
const ARROW_EDGE = 28;

/** Where a menu hangs from its anchor: below it, unless it does not fit there and has more room above. */
export function placeMenu(
  anchor: AnchorRect,
  window: { width: number; height: number },
  groups: readonly (readonly unknown[])[],
): MenuPlacement {
  const width = Math.min(MAX_WIDTH, window.width - 2 * EDGE);
  const middle = anchor.x + anchor.width / 2;
  const left = clamp(middle - width / 2, EDGE, window.width - width - EDGE);
  const arrow = clamp(middle - left, ARROW_EDGE, width - ARROW_EDGE);
  const items = groups.reduce((count, group) => count + group.length, 0);
  const estimate = ITEM * items + 10 * groups.length + 12;
  const below = anchor.y + anchor.height + ARROW_GAP;
  const roomBelow = window.height - below - EDGE;
  const roomAbove = anchor.y - ARROW_GAP - EDGE;
  const upward = estimate > roomBelow && roomAbove > roomBelow;
  return {
    left,
    width,
    arrow,
    upward,
    offset: upward ? window.height - anchor.y + ARROW_GAP : below,
    maxHeight: Math.max(ITEM, (upward ? roomAbove : roomBelow) - EDGE),
  };
}
