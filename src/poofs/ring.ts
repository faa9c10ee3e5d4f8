const GAP_SHARE = 0.032;
const SMALLEST_GAP = 4;
const MOST_DASHES = 8;

/** Length of a quarter of the unit squircle. */
export function quarterLength(curve: number): number {
  let sum = 0;
  for (let i = 0; i < 16; i++) {
    const t = (i + 0.5) / 16;
    const s = 1 - t;
    const x = 6 * s * t * curve + 3 * t * t * (0.5 - curve);
    const y = 3 * s * s * (curve - 0.5) - 6 * s * t * curve;
    sum += Math.hypot(x, y);
  }
  return sum / 16;
}

export interface RingDashes {
  dash: number;
  gap: number;
}

/** One dash for each unseen photo; null for a single one, whose ring is unbroken. */
export function ringDashes(unseen: number, side: number, curve: number): RingDashes | null {
  const count = Math.min(MOST_DASHES, unseen);
  if (count <= 1) return null;
  const perimeter = 4 * side * quarterLength(curve);
  const gap = Math.max(SMALLEST_GAP, GAP_SHARE * perimeter);
  return { dash: perimeter / count - gap, gap };
}
