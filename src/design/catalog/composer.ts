/*
 * Lists the composer's own texts with their Arabic and the view of each.
 */
import type { CopyLine } from './entries';

const PHOTOS = 'composer/screen/PartPhotos';

/**
 * Dashes and full stops are part of the English that is looked up, so they must match the view
 * exactly.
 */
export const composer: readonly CopyLine[] = [
  ['Edit photo', 'تعديل الصورة', PHOTOS],
  ['Remove', 'إزالة', PHOTOS],
  ['Cancel editing', 'إلغاء التعديل', PHOTOS],
  ['Add option', 'أضف خيار', 'composer/typing/PollFields'],
  ['All seasons', 'كل المواسم', 'composer/slots/SeasonPicker'],
  ['Add connected thought', 'أضف ثوت متصل', 'composer/typing/ConnectedThoughts'],
  [
    'Your caption above is the quote — say who said it. A show or movie is optional.',
    'النص اللي فوق هو الاقتباس — اكتب مين قاله. المسلسل أو الفيلم اختياري.',
    'composer/typing/ComposerQuote',
  ],
];
