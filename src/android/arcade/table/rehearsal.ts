import { type Random, seeded } from '@/core/random';

/**
 * A test that sets the global object `zembRehearsal` gets the same deals and dice on this phone every time,
 * and bots that do not pause unless it asks them to.
 */
export interface Rehearsal {
  seed: number;
  botsPause?: boolean;
}

const rehearsal = () => (globalThis as { zembRehearsal?: Rehearsal }).zembRehearsal;

export function tableChance(): Random {
  const seed = rehearsal()?.seed;
  return seed === undefined ? Math.random : seeded(seed);
}

export function botsPause(): boolean {
  const asked = rehearsal();
  return !asked || asked.botsPause === true;
}
