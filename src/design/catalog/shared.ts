import type { CopyLine } from './entries';

/** Texts of the shared controls, and everyday words that many screens use. */
export const shared: readonly CopyLine[] = [
  ['Cancel', 'إلغاء', 'design/controls'],
  ['Close', 'إغلاق', 'timeline/shell/HomeShell'],
  ['Continue', 'متابعة', 'core/signUp/SignupScreen'],
  ['Open', 'فتح', 'design/pages/PageBlocks'],
  ['Retry', 'إعادة المحاولة', 'design/controls'],
  ['Try again', 'إعادة المحاولة', 'design/controls/Notice'],
];
