import type { CopyLine } from './entries';

/** Texts of the shared controls, and everyday words that many screens use. */
export const shared: readonly CopyLine[] = [
  ['Cancel', 'إلغاء', 'design/controls'],
  ['Close', 'إغلاق', 'timeline/shell/HomeShell'],
  ['Continue', 'متابعة', 'core/signUp/SignupScreen'],
  ['Open', 'فتح', 'design/pages/PageBlocks'],
  ['Retry', 'إعادة المحاولة', 'design/controls'],
  ['Try again', 'إعادة المحاولة', 'design/controls/Notice'],
  // No view here shows these four, but a publication may replace them, and one unknown key has it refused whole.
  [' & ', ' و', 'design/publication'],
  ['Opening link…', 'جارٍ فتح الرابط…', 'design/publication'],
  ['Replying to ', 'ترد على ', 'design/publication'],
  [
    'This decision is not eligible for self-service appeal.',
    'لا يمكن الاعتراض على هذا القرار من داخل التطبيق.',
    'design/publication',
  ],
];
