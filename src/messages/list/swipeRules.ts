// How a row of the conversation list follows a finger, and what letting go does. Offsets grow to the right.

export const BUTTON_WIDTH = 74;
export const OPEN_OFFSET = -2 * BUTTON_WIDTH;

const PIN_FROM = 64;
const PING_FROM = 136;
const OPEN_FROM = -64;
const FLING_FROM = -24;
/** In points per millisecond. */
const FLING_SPEED = -0.65;

export interface Abilities {
  canPin: boolean;
  canQuickPing: boolean;
}

/** What a release would do, and also what lies behind the row. */
export type Stage = 'none' | 'pin' | 'ping' | 'trailing';

export const PULSE_MS = { ping: 18, pin: 10, trailing: 14 };

export const claimsDrag = (dx: number, dy: number): boolean =>
  Math.abs(dx) > Math.max(12, 1.25 * Math.abs(dy));

/** A row gives way to the right only as far as there is something to do there. */
export function offsetFor(pulled: number, { canPin, canQuickPing }: Abilities): number {
  if (pulled <= 0) return Math.max(-180, pulled);
  if (canQuickPing) return Math.min(188, pulled);
  return canPin ? Math.min(116, 0.85 * pulled) : Math.min(24, 0.25 * pulled);
}

export function stageAt(offset: number, { canPin, canQuickPing }: Abilities): Stage {
  if (offset >= PING_FROM && canQuickPing) return 'ping';
  if (offset >= PIN_FROM && canPin) return 'pin';
  return offset <= OPEN_FROM ? 'trailing' : 'none';
}

export function revealAt(offset: number, abilities: Abilities): Stage {
  if (offset > 0) return stageAt(offset, abilities) === 'ping' ? 'ping' : 'pin';
  return offset < 0 ? 'trailing' : 'none';
}

export const outcomeOf = (offset: number, speed: number, abilities: Abilities): Stage =>
  speed < FLING_SPEED && offset < FLING_FROM ? 'trailing' : stageAt(offset, abilities);
