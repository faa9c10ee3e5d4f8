import type { CopyLine } from './entries';

/** Texts inside the timeline's rows. */
export const timelineRows: readonly CopyLine[] = [
  ['Hidden', 'مخفي', 'timeline/social/SocialBubble'],
  ['↳ Replying to ', '↳ رد على ', 'timeline/social/Social'],
  ['Zemb', 'زمب', 'timeline/cards/SystemEvent'],
];
