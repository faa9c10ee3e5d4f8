/*
 * Pairs the English texts of the support screens with their Arabic ones, each filed under a module
 * path.
 */
import type { CopyLine } from './entries';

const STATUS = 'support/status/StatusScreen';
const THREAD = 'support/threads/SupportThread';

export const support: readonly CopyLine[] = [
  ['Incident history', 'سجل الحوادث', STATUS],
  ['Newer', 'الأحدث', STATUS],
  ['Older', 'الأقدم', STATUS],
  ['Reopen', 'إعادة الفتح', THREAD],
  ['Resolve', 'تم الحل', THREAD],
  ['Send', 'إرسال', THREAD],
];
