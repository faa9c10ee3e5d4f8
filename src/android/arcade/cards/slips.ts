import { type Random, randomInt } from '@/core/random';
import type { Difficulty } from '../difficulty';
import type { Seat } from '../seats';

/** How often an opponent plays any card at all. The player's partner never does. */
const SLIPS: Record<Difficulty, number> = { easy: 0.4, normal: 0.12, hard: 0 };
const PARTNER_SEAT = 2;

/** The card that a bot plays by mistake, if it makes one. */
export const slipOf = (
  seat: Seat,
  difficulty: Difficulty,
  legal: string[],
  random: Random,
): string | undefined =>
  legal.length > 0 && seat !== PARTNER_SEAT && random() < SLIPS[difficulty]
    ? legal[randomInt(legal.length, random)]
    : undefined;
