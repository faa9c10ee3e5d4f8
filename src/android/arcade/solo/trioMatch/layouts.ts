// Where the tokens of a level lie, as fractions of the board's width and height.

import { clamp } from '@/core/clamp';
import type { Random } from '@/core/random';
import type { Point } from '@/platform/geometryTypes';

interface Place {
  /** The token's place among all the tokens, and as a fraction of them. */
  i: number;
  t: number;
  layer: number;
  layers: number;
  /** A little disorder, drawn for every token. */
  jx: number;
  jy: number;
  random: Random;
}

const TURN = 2 * Math.PI;

const around = (x: number, y: number, angle: number, radius: number, stretch = 1): Point => ({
  x: x + radius * Math.cos(angle),
  y: y + stretch * radius * Math.sin(angle),
});

/** Somewhere in a disc; `core` keeps a little distance from the very centre. */
function inDisc(random: Random, x: number, y: number, radius: number, stretch = 1, core = 0.02): Point {
  const angle = TURN * random();
  return around(x, y, angle, radius * Math.sqrt(core + (1 - core) * random()), stretch);
}

// The order of the draws inside each layout decides what a seed looks like.
const LAYOUTS = {
  starterRing: ({ t, layer, jx, jy }) => around(0.5 + jx, 0.5 + jy, TURN * t, layer === 0 ? 0.3 : 0.16),
  twinClusters: ({ i, random }) => inDisc(random, i % 2 ? 0.7 : 0.3, 0.5, 0.19, 1.15),
  neonSpiral: ({ t, jx, jy }) => around(0.5 + 0.6 * jx, 0.5 + 0.6 * jy, 3.2 * TURN * t, 0.06 + 0.34 * t),
  crossroads({ i, random }) {
    const across = random();
    const down = random();
    return i % 2
      ? { x: 0.39 + 0.22 * across, y: 0.14 + 0.72 * down }
      : { x: 0.14 + 0.72 * across, y: 0.39 + 0.22 * down };
  },
  hourglass({ random }) {
    const s = -1 + 2 * random();
    const half = 0.08 + 0.28 * Math.abs(s);
    return { x: 0.5 - half + 2 * half * random(), y: 0.5 + 0.35 * s };
  },
  diamondVault({ random }) {
    const s = -1 + 2 * random();
    const half = 1 - Math.abs(s);
    return { x: 0.5 + 0.37 * s, y: 0.5 + 0.36 * (-half + 2 * half * random()) };
  },
  fourCorners: ({ i, random }) => inDisc(random, i % 2 ? 0.74 : 0.26, i % 4 < 2 ? 0.28 : 0.72, 0.15),
  doubleHelix: ({ i, t, jx, jy }) => ({
    x: 0.5 + (i % 2 ? -0.24 : 0.24) * Math.sin(2.5 * Math.PI * t) + jx,
    y: 0.14 + 0.72 * t + 0.5 * jy,
  }),
  pyramidStack: ({ layer, layers, random }) =>
    inDisc(random, 0.5, 0.5, 0.37 * (1 - (0.58 * layer) / Math.max(1, layers - 1))),
  orbitalRings: ({ layer, jx, jy, random }) =>
    around(0.5 + 0.5 * jx, 0.5 + 0.5 * jy, TURN * random(), [0.35, 0.22, 0.09][layer % 3]),
  checkerVault: ({ i, jx, jy }) => ({
    x: 0.18 + 0.16 * (i % 5) + jx,
    y: 0.18 + 0.16 * (Math.floor(i / 5) % 5) + jy,
  }),
  blitzCore: ({ random }) => inDisc(random, 0.5, 0.5, 0.28, 1, 0.01),
  decoyMaze: ({ i, random }) => ({ x: 0.15 + 0.28 * (i % 3) + 0.14 * random(), y: 0.16 + 0.68 * random() }),
  mirageHeap: ({ random }) => inDisc(random, 0.5, 0.5, 0.36, 0.94),
  /** The letter Z: its upper bar, its slope and its lower bar. */
  zembEmblem({ i, jx, jy, random }) {
    const along = random();
    if (i % 3 === 1) return { x: 0.75 - 0.5 * along + 0.7 * jx, y: 0.18 + 0.64 * along + 0.7 * jy };
    return { x: 0.25 + 0.5 * along + jx, y: (i % 3 ? 0.82 : 0.18) + jy };
  },
} satisfies Record<string, (place: Place) => Point>;

export type TrioShape = keyof typeof LAYOUTS;

/** The place of token `i` of `n`. */
export function point(
  shape: TrioShape,
  i: number,
  n: number,
  layer: number,
  layers: number,
  random: Random,
): Point {
  const jx = -0.045 + 0.09 * random();
  const jy = -0.045 + 0.09 * random();
  const { x, y } = LAYOUTS[shape]({ i, t: i / n, layer, layers, jx, jy, random });
  return { x: clamp(x, 0.11, 0.89), y: clamp(y, 0.12, 0.88) };
}
