/*
 * Gives the Arabic for short labels around profiles: the header's counts and time units, the
 * status editor, starring friends and accepting a request. `entriesOf` reads the lines as data and
 * files them by their English, so the wording and its capitals act as the lookup key. If another
 * area lists one of these words too, both share a single entry, with the Arabic of whichever area
 * comes first.
 */
import type { CopyLine } from './entries';

/**
 * These paths become the `screens` of the entries; they record where a text is shown and play no
 * part in finding its Arabic.
 */
const HEADER = 'profile/header/ProfileHeader';
const STATUS = 'profile/ProfileStatus';
const FRIENDS = 'profile/lists/Friends';

/**
 * Singular and plural are separate texts, as nothing here derives one from the other: 'Day' gives
 * 'يوم' and 'Days' gives 'أيام', while '1 day' in the status editor is a third entry with 'يوم
 * واحد'. 'Saving…' ends in the single ellipsis character, so a literal with three dots would not
 * find it.
 */
export const people: readonly CopyLine[] = [
  ['Following', 'يتابع', HEADER],
  ['Followers', 'المتابعين', HEADER],
  ['Thoughts', 'زمبات', HEADER],
  ['In Inner Circles', 'دوائر مقرّبة', HEADER],
  ['Day', 'يوم', HEADER],
  ['Days', 'أيام', HEADER],
  ['Month', 'شهر', HEADER],
  ['Months', 'أشهر', HEADER],
  ['Year', 'سنة', HEADER],
  ['Years', 'سنوات', HEADER],
  ['No expiry', 'بدون انتهاء', STATUS],
  ['1 hour', 'ساعة', STATUS],
  ['1 day', 'يوم واحد', STATUS],
  ['Clear', 'مسح', STATUS],
  ['Save status', 'حفظ الحالة', STATUS],
  ['Saving…', 'جاري الحفظ…', STATUS],
  ['Star', 'حط نجمة', FRIENDS],
  ['Unstar', 'شيل النجمة', FRIENDS],
  ['Accept', 'قبول', 'inbox/NotificationRow'],
];
