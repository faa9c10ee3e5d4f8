/*
 * Turns a finger's travel into a direction along its longer axis; equal axes count as vertical.
 */
import type { Direction } from '../directions';

const SWIPE_STARTS = 18;

/** Null for a tap. */
export function swipeOf(dx: number, dy: number): Direction | null {
  if (Math.max(Math.abs(dx), Math.abs(dy)) < SWIPE_STARTS) return null;
  if (Math.abs(dx) > Math.abs(dy)) return dx > 0 ? 'right' : 'left';
  return dy > 0 ? 'down' : 'up';
}
