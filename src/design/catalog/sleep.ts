/*
 * Pairs the greetings and sheep and hen results of the sleep card with their Arabic, as lines for
 * `entriesOf`.
 */
import type { CopyLine } from './entries';

const VIEW = 'timeline/sleep/SleepCard';

export const sleep: readonly CopyLine[] = [
  ['Come later tonight!', 'نشوفك الليلة!', VIEW],
  ['Yours was the black sheep!', 'خروفك طلع الأسود!', VIEW],
  ['Yours was the brown hen!', 'دجاجتك طلعت البنّية!', VIEW],
];
