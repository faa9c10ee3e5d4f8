/*
 * Pairs English texts with Arabic ones for three watching screens, each row ending in the path of
 * the module it is filed under.
 */
import type { CopyLine } from './entries';

const DESK = 'watching/desk/ContinueWatching';
const DISCOVER = 'watching/discover/Discover';
const WRAPPED = 'watching/leaderboard/Wrapped';

/**
 * Rows are grouped by path, and each group shares one constant, so a moved module needs one edit
 * above.
 */
export const watching: readonly CopyLine[] = [
  ['Continue watching', 'كمّل مشاهدة', DESK],
  ['Mark watched', 'تحديد كمُشاهد', DESK],
  ['All', 'الكل', DISCOVER],
  ['Movies', 'أفلام', DISCOVER],
  ['Shows', 'مسلسلات', DISCOVER],
  ['Filters', 'التصفية', DISCOVER],
  ['All genres', 'كل التصنيفات', DISCOVER],
  ['Load more', 'تحميل المزيد', DISCOVER],
  ['Your Zemb', 'زمب حقك', WRAPPED],
  ["Here's your story so far.", 'هذي حكايتك إلى الآن.', WRAPPED],
  ['Time watched', 'وقت المشاهدة', WRAPPED],
  ['You watched', 'شاهدت', WRAPPED],
  ['Your genre', 'تصنيفك', WRAPPED],
  ['Streak', 'الاستمرارية', WRAPPED],
  ['Leaderboard', 'لوحة الصدارة', WRAPPED],
  ['Previous', 'السابق', WRAPPED],
  ['Next', 'التالي', WRAPPED],
  ['Share card', 'بطاقة المشاركة', WRAPPED],
  ['Preparing…', 'جارٍ التحضير…', WRAPPED],
];
