/*
 * Names the difficulty levels in English and Arabic and offers them side by side; the chosen level
 * is held by the caller.
 */
import { useCopy } from '@/design/copy';
import type { Pair } from '@/design/sentence';
import { DIFFICULTIES, type Difficulty } from '../difficulty';
import { Choices } from './controls';

export const DIFFICULTY_NAMES: Record<Difficulty, Pair> = {
  easy: ['Easy', 'سهل'],
  normal: ['Normal', 'عادي'],
  hard: ['Hard', 'صعب'],
};

export interface DifficultyChoicesProps {
  value: Difficulty;
  onChange(value: Difficulty): void;
  /**
   * Without it, all of DIFFICULTIES are offered, in their own order.
   */
  offered?: readonly Difficulty[];
}

export function DifficultyChoices({ offered = DIFFICULTIES, ...choice }: DifficultyChoicesProps) {
  const { pick } = useCopy();
  return <Choices options={offered.map((level) => [level, pick(DIFFICULTY_NAMES[level])])} {...choice} />;
}
