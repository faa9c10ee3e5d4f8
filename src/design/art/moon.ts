import { DAY } from '@/core/time/dates';
/** Measures of the ring of figures round the moon, in points. */
export const MOON = 84;
export const BOX = 146;
export const SLOTS = 13;
export const SHEEP = 34;
export const RADIUS = 56;

const MONTH = 29.530588 * DAY;
const NEW_MOON = Date.UTC(2000, 0, 6, 18, 14);

/** The moon's phase at a time: 0 is new, 4 full. */
export function moonIndex(ms: number): number {
  const age = (((ms - NEW_MOON) % MONTH) + MONTH) % MONTH;
  return Math.round((age / MONTH) * 8) % 8;
}

/** Without colours of its own, every sixth figure of a flock is black. */
export const isBlackSheep = (index: number, colours: readonly boolean[] = []): boolean =>
  colours.length ? colours[index] === true : index % 6 === 5;
