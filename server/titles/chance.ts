import { type Random, seeded } from '@/core/random';

/** Neighbouring seeds give numbers that have nothing to do with each other. */
export const chance = (seed: number): Random => seeded(seed * 2654435761);

export const between = (low: number, high: number, random: Random) =>
  low + Math.floor(random() * (high - low + 1));

export const oneOf = <Item>(items: readonly Item[], random: Random) =>
  items[between(0, items.length - 1, random)];
