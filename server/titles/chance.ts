/** Gives numbers from 0 up to 1. */
export type Random = () => number;

/** The same seed gives the same numbers. */
export function chance(seed: number): Random {
  let state = seed * 2654435761;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
  };
}

export const between = (low: number, high: number, random: Random) =>
  low + Math.floor(random() * (high - low + 1));

export const oneOf = <Item>(items: readonly Item[], random: Random) =>
  items[between(0, items.length - 1, random)];
