// The arcade's backdrop: short dashes on a jittered grid, which a wandering ring pushes outward and lights up.
import type { Stroke } from '@/platform/views/strokesTypes';

const CELL = 24;
const JITTER = 0.7 * CELL;
const PALETTE = ['#4F45E6', '#7D5CFF', '#2E6BFF', '#38BDF7'];
const BANDS = 3;

/** Left to right and front to back, each from -1 to 1. */
export type Tilt = readonly [x: number, y: number];

export interface Steering {
  /** The angles at which the phone is held at rest, in radians; none before the first reading. */
  baseline?: Tilt;
  tilt: Tilt;
}

export const LEVEL: Steering = { tilt: [0, 0] };

const FULL_TURN = 0.42;
const BASELINE_FOLLOWS = 0.004;
const TILT_FOLLOWS = 0.22;

/** A turn of the phone moves the ring at once; held there, it slowly becomes the new rest. */
export function steer({ baseline: held, tilt }: Steering, angles: Tilt): Steering {
  const baseline = held ?? angles;
  const turn = (axis: number) => angles[axis] - baseline[axis];
  const rest = (axis: number) => baseline[axis] + turn(axis) * BASELINE_FOLLOWS;
  const lean = (axis: number) =>
    tilt[axis] + (Math.max(-1, Math.min(1, turn(axis) / FULL_TURN)) - tilt[axis]) * TILT_FOLLOWS;
  return { baseline: [rest(0), rest(1)], tilt: [lean(0), lean(1)] };
}

export interface DashGrid {
  width: number;
  height: number;
  /** Where each dash rests, and its own share of chance. */
  dashes: { x: number; y: number; phase: number }[];
}

/** A number from 0 to 1 that looks random and is always the same for a cell. */
function noise(i: number, j: number): number {
  const wave = Math.sin(127.1 * i + 311.7 * j) * 43758.5453;
  return wave - Math.floor(wave);
}

export function dashGrid(width: number, height: number): DashGrid {
  const dashes: DashGrid['dashes'] = [];
  for (let j = 0; j <= height / CELL; j++) {
    for (let i = 0; i <= width / CELL; i++) {
      const phase = noise(i, j);
      dashes.push({
        x: CELL * i + (phase - 0.5) * JITTER,
        y: CELL * j + (noise(j, i) - 0.5) * JITTER,
        phase,
      });
    }
  }
  return { width, height, dashes };
}

const tenths = (value: number) => Math.round(value * 10) / 10;

/** The field after `time` seconds: one stroke for each colour and brightness. */
export function dashGroups({ width, height, dashes }: DashGrid, time: number, tilt: Tilt): Stroke[] {
  const centreX = width * (0.5 + 0.16 * Math.sin(0.45 * time) + 0.48 * tilt[0]);
  const centreY = height * (0.45 + 0.12 * Math.sin(0.34 * time + 1.3) + 0.42 * tilt[1]);
  const radius = Math.min(width, height, 560) * (0.55 + 0.09 * Math.sin(1.4 * time));
  const groups = PALETTE.flatMap((color) =>
    Array.from({ length: BANDS }, (_, band) => ({
      path: '',
      color,
      opacity: 0.3 + 0.25 * band,
      width: 0.8 + 0.6 * band,
    })),
  );

  for (const rest of dashes) {
    const distance = Math.max(1, Math.hypot(rest.x - centreX, rest.y - centreY));
    const outX = (rest.x - centreX) / distance;
    const outY = (rest.y - centreY) / distance;
    const glow = Math.exp(-(((distance - radius) / (0.42 * radius)) ** 2));
    const push = 5.5 * glow + 2.6 * Math.sin(2.8 * time - 0.032 * distance + 6 * rest.phase);
    const x = rest.x + outX * push;
    const y = rest.y + outY * push;
    const half = 0.1 + 1.4 * glow;
    const hue = Math.floor(((x / width) * 0.9 + (y / height) * 1.1 + 0.5 * rest.phase + 0.12 * time) * 3.6);
    const band = Math.min(BANDS - 1, Math.floor(BANDS * glow));
    groups[Math.max(0, hue % PALETTE.length) * BANDS + band].path +=
      `M${tenths(x - outX * half)} ${tenths(y - outY * half)}L${tenths(x + outX * half)} ${tenths(y + outY * half)}`;
  }
  return groups.filter(({ path }) => path);
}
