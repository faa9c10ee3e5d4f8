import { distance, type Touch } from '@/platform/touch/touches';

/** The self-timer's seconds, in the order of its taps. */
export const DELAYS = [0, 3, 5, 7, 10];

/** Each doubling of the fingers' distance adds a quarter of the camera's range. */
export function pinchedZoom(start: { spread: number; zoom: number }, spread: number): number {
  return Math.min(1, Math.max(0, start.zoom + Math.log2(Math.max(1, spread) / start.spread) / 4));
}

export const isTap = (down: Touch, up: Touch): boolean =>
  up.time - down.time <= 220 && distance(down, up) <= 24;

export const isDoubleTap = (first: Touch, second: Touch): boolean =>
  second.time - first.time < 300 && distance(first, second) < 48;

/** Degrees off the nearest upright or sideways hold; null for a phone that lies flat or is clearly meant to be askew. */
export function levelOf({ x, y, z }: { x: number; y: number; z: number }): number | null {
  const pull = Math.hypot(x, y, z);
  if (pull === 0 || Math.abs(z) / pull > 0.85) return null;
  const angle = (Math.atan2(x, -y) * 180) / Math.PI;
  const off = angle - 90 * Math.round(angle / 90);
  return Math.abs(off) > 20 ? null : off;
}
