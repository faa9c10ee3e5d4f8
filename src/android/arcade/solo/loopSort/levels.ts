// The fifteen belts of Loop Sort.
import type { Difficulty } from '../../difficulty';

export interface LoopLevel {
  title: string;
  /** Blocks per shuttle. */
  capacity: number;
  colors: number;
  /** What each shuttle holds at the start, bottom first. */
  stacks: readonly (readonly number[])[];
  /** Added to the difficulty's belt limit. */
  limit: number;
  /** A factor of the belt's drawn speed. */
  speed: number;
  /** The belt is drawn running backwards. */
  reverse: boolean;
}

/** `stacks` as words of digits, such as "00 112 2". */
const level = (
  title: string,
  capacity: number,
  colors: number,
  stacks: string,
  limit: number,
  speed: number,
  reverse = false,
): LoopLevel => ({
  title,
  capacity,
  colors,
  stacks: stacks.split(' ').map((stack) => [...stack].map(Number)),
  limit,
  speed,
  reverse,
});

export const LOOP_LEVELS: readonly LoopLevel[] = [
  level('Warmup Loop', 4, 3, '00 112 2', 2, 0.85),
  level('Swap Gate', 4, 4, '01 10 22 3', 0, 0.92),
  level('Triangle Lock', 4, 4, '001 12 20 33', 0, 0.96),
  level('The Keyholder', 4, 4, '03 10 21 332', -1, 1),
  level('Mirror Track', 4, 5, '04 13 22 31 40', 0, 1),
  level('Checker Stack', 4, 5, '010 121 23 34 4', -1, 1.04),
  level('Reverse Flow', 4, 5, '021 10 24 330 43', -1, 1.08, true),
  level('Tight Belt', 4, 5, '00 12 23 34 41', -5, 1.05),
  level('Deep Well', 5, 5, '001 112 230 34 443', 1, 1.06),
  level('Ring Cycle', 4, 6, '01 12 23 34 45 50', 2, 1.08),
  level('Triple Lock', 5, 5, '012 123 234 340 401', 0, 1.12, true),
  level('Express Loop', 4, 6, '003 14 251 32 40 53', -1, 1.28),
  level('Prism Vault', 5, 6, '010 123 24 351 402 534', 2, 1.15),
  level('Conveyor Jam', 5, 6, '02 13 24 35 40 51', -3, 1.2, true),
  level('Grand Loop', 5, 6, '035 142 204 351 413 520', 0, 1.26, true),
];

export const loopLevel = (number: number): LoopLevel => LOOP_LEVELS[(number - 1) % LOOP_LEVELS.length];

/** How often all levels have been played through. */
export const lapOf = (number: number): number => Math.floor((number - 1) / LOOP_LEVELS.length);

const LAPS_PER_SECOND: Record<Difficulty, number> = { easy: 0.046, normal: 0.06, hard: 0.076 };

/** How fast the belt is drawn, in laps per second. */
export const beltSpeed = (number: number, difficulty: Difficulty): number =>
  LAPS_PER_SECOND[difficulty] * loopLevel(number).speed * (1 + 0.08 * lapOf(number));
