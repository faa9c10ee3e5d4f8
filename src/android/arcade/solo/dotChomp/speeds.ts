// What grows with the level.
import type { Difficulty } from '../../difficulty';

const FIRST_SPEED: Record<Difficulty, number> = { easy: 5.5, normal: 6.7, hard: 7.9 };
const FIRST_FRIGHT: Record<Difficulty, number> = { easy: 7.5, normal: 5.8, hard: 4 };

/** The player's speed in tiles per second; the ghosts' follow it. */
export const baseSpeed = (level: number, difficulty: Difficulty): number =>
  Math.min(9.4, FIRST_SPEED[difficulty] + 0.25 * (level - 1));

export const frightSeconds = (level: number, difficulty: Difficulty): number =>
  Math.max(2.2, FIRST_FRIGHT[difficulty] - 0.35 * (level - 1));

export function fruitValue(level: number): number {
  if (level >= 7) return 1000;
  return 300 + 200 * Math.floor((level - 1) / 2);
}
