/*
 * Lists the texts of the composer's media slots, saved drafts and photo editor, with their Arabic
 * and views.
 */
import type { CopyLine } from './entries';

const EDITOR = 'composer/editor/PhotoEditor';
const DRAFTS = 'composer/draft/SavedDraftPicker';
const SLOT = 'composer/slots/ComposerMediaSlot';

/**
 * One English text has one Arabic, whatever the view. "Free" is given as "unconstrained" here, so
 * a view that means "at no cost" needs other English words. "Preparing…" ends in the single
 * ellipsis character; three dots would be a different text with a different key.
 */
export const composerPickers: readonly CopyLine[] = [
  ['Song', 'أغنية', SLOT],
  ['Title', 'العنوان', SLOT],
  ['Photo', 'صورة', 'composer/slots/ComposerPhotoSlot'],
  ['Use draft', 'استخدم المسودة', DRAFTS],
  ['Delete', 'حذف', DRAFTS],
  ['Original', 'الأصلي', EDITOR],
  ['Square', 'مربع', EDITOR],
  ['Free', 'حر', EDITOR],
  ['Rotate', 'تدوير', EDITOR],
  ['Zoom in', 'تكبير', EDITOR],
  ['Zoom out', 'تصغير', EDITOR],
  ['Left', 'يسار', EDITOR],
  ['Right', 'يمين', EDITOR],
  ['Up', 'فوق', EDITOR],
  ['Down', 'تحت', EDITOR],
  ['Hold the photo to compare with the original.', 'اضغط مطوّل على الصورة عشان تقارنها بالأصل.', EDITOR],
  ['No effect', 'بدون تأثير', EDITOR],
  ['Vivid', 'زاهي', EDITOR],
  ['Warm', 'دافئ', EDITOR],
  ['Cool', 'بارد', EDITOR],
  ['Fade', 'باهت', EDITOR],
  ['Crisp', 'حاد', EDITOR],
  ['Sepia', 'عتيق', EDITOR],
  ['Mono', 'أحادي', EDITOR],
  ['Preparing…', 'جارٍ التحضير…', EDITOR],
  ['Done', 'تم', EDITOR],
  ['Could not read the photo.', 'ما قدرنا نقرأ الصورة.', EDITOR],
  ['Could not prepare the photo.', 'ما قدرنا نجهّز الصورة.', EDITOR],
];
