const ARC_SAMPLES = 25;
const POINTS = 4 * ARC_SAMPLES;
const LAP = 900;
const TRAIL = 33;

/** The place of the comet's head on the outline; the wall clock keeps all rims in step. */
export const headAt = (now: number) => Math.floor(((now % LAP) / LAP) * POINTS);

/** The comet's segments, from its tail to its head, which is drawn over the others. */
export const COMET = Array.from({ length: TRAIL + 1 }, (_, index) => {
  const behind = TRAIL - index;
  return {
    behind,
    opacity: (1 - behind / TRAIL) ** 1.8,
    width: 3.4 * (1 - (0.82 * behind) / TRAIL),
  };
});

type Corner = [x: number, y: number];

const onArc = (from: Corner, out: Corner, into: Corner, to: Corner, t: number) => {
  const s = 1 - t;
  const along = (axis: 0 | 1) =>
    s ** 3 * from[axis] + 3 * s * s * t * out[axis] + 3 * s * t * t * into[axis] + t ** 3 * to[axis];
  return [along(0), along(1)] as const;
};

const held = new Map<string, string[]>();

/** Points along an avatar's outline as path coordinates, clockwise from the middle of its left side. */
export function rimPoints(size: number, curve: number): string[] {
  const key = `${size} ${curve}`;
  const known = held.get(key);
  if (known) return known;
  const near = curve;
  const far = 1 - curve;
  const arcs: [Corner, Corner, Corner, Corner][] = [
    [
      [0, 0.5],
      [0, near],
      [near, 0],
      [0.5, 0],
    ],
    [
      [0.5, 0],
      [far, 0],
      [1, near],
      [1, 0.5],
    ],
    [
      [1, 0.5],
      [1, far],
      [far, 1],
      [0.5, 1],
    ],
    [
      [0.5, 1],
      [near, 1],
      [0, far],
      [0, 0.5],
    ],
  ];
  const points = arcs.flatMap((arc) =>
    Array.from({ length: ARC_SAMPLES }, (_, sample) => {
      const [x, y] = onArc(...arc, sample / ARC_SAMPLES);
      return `${(x * size).toFixed(2)} ${(y * size).toFixed(2)}`;
    }),
  );
  held.set(key, points);
  return points;
}
