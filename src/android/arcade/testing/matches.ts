// What the tests of the rule engines share: repeatable chance, and states that nobody may change.
import type { Random } from '@/android/arcade/seats';

/** The same draws for the same seed. */
export function seeded(seed: number): Random {
  let a = seed;
  return () => {
    a = (a + 0x6d2b79f5) | 0;
    let t = Math.imul(a ^ (a >>> 15), 1 | a);
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t;
    return ((t ^ (t >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** Freezes a state to its leaves, so that a step that writes into it throws. */
export function frozen<T>(value: T): T {
  if (typeof value === 'object' && value !== null && !Object.isFrozen(value)) {
    Object.freeze(value);
    for (const part of Object.values(value)) frozen(part);
  }
  return value;
}

/** Every text inside a view: no id of a hidden card may be among them. */
export const textsIn = (view: unknown): Set<string> =>
  new Set((JSON.stringify(view).match(/"[^"]*"/g) ?? []).map((text) => text.slice(1, -1)));
