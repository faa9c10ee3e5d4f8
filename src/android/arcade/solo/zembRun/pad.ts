// Where the deck's controls lie, and which of them the fingers press.

import type { Point } from '@/platform/geometryTypes';
import type { JumpRunInput } from './state';

export const IDLE_PAD = { left: false, right: false, down: false, up: false, a: false, b: false };

export type PadState = typeof IDLE_PAD;
export type PadKey = keyof PadState;

export const PAD_KEYS = Object.keys(IDLE_PAD) as PadKey[];

export interface DeckGeometry {
  cross: Point;
  /** The length of an arm of the cross. */
  reach: number;
  a: Point;
  b: Point;
  /** Of A and B. */
  radius: number;
}

export const deckGeometry = (width: number, height: number): DeckGeometry => ({
  cross: { x: 0.27 * width, y: 0.5 * height },
  reach: Math.min(0.19 * width, 0.3 * height),
  a: { x: 0.83 * width, y: 0.46 * height },
  b: { x: 0.64 * width, y: 0.62 * height },
  radius: Math.min(0.095 * width, 0.17 * height),
});

/** Every control answers a little beyond its edge: thumbs are not watched. */
export function padFor(touches: readonly Point[], { cross, reach, a, b, radius }: DeckGeometry): PadState {
  const pad = { ...IDLE_PAD };
  const dead = 0.22 * reach;
  for (const { x, y } of touches) {
    const [dx, dy] = [x - cross.x, y - cross.y];
    if (Math.max(Math.abs(dx), Math.abs(dy)) <= 1.25 * reach) {
      pad.left ||= dx < -dead;
      pad.right ||= dx > dead;
      pad.up ||= dy < -dead;
      pad.down ||= dy > dead;
    }
    const [toA, toB] = [Math.hypot(x - a.x, y - a.y), Math.hypot(x - b.x, y - b.y)];
    if (Math.min(toA, toB) <= 1.35 * radius) pad[toA <= toB ? 'a' : 'b'] = true;
  }
  return pad;
}

export const samePad = (one: PadState, other: PadState): boolean =>
  PAD_KEYS.every((key) => one[key] === other[key]);

export const inputOf = ({ left, right, down, a, b }: PadState): JumpRunInput => ({
  left,
  right,
  down,
  jumpHeld: a,
  runHeld: b,
});
