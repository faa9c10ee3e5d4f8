import type { Position } from './locationTypes';

const METRES_PER_DEGREE = 111_320;

/** Good enough for the short ways between two reports. */
export function metresBetween(from: Position, to: Position): number {
  const east = (to.longitude - from.longitude) * Math.cos((to.latitude * Math.PI) / 180);
  return Math.hypot(east, to.latitude - from.latitude) * METRES_PER_DEGREE;
}
