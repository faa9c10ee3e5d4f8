import type { CopyLine } from './entries';

/** Texts of the shared controls, and everyday words that many screens use. */
export const shared: readonly CopyLine[] = [
  ['Cancel', 'إلغاء', 'design/controls'],
  ['Continue', 'متابعة', 'design/controls'],
  ['Open', 'فتح', 'design/pages/PublishedPage'],
  ['Retry', 'إعادة المحاولة', 'design/controls'],
  ['Try again', 'حاول مرة ثانية', 'design/controls/Notice'],
];
