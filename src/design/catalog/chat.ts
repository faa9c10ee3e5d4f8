/*
 * Lists the texts of conversations as English, Arabic and the views that show them. The English is
 * what a translation is found by, character for character, emoji and punctuation included: a
 * reworded text needs the same change here, and its publication key changes with it.
 */
import type { CopyLine } from './entries';

/**
 * Paths of views that several lines share, so that a moved view is corrected in one place.
 */
const ROW = 'messages/rows/MessageContent';
const MESSAGE = 'messages/thread/MessageSheet';
const MENU = 'messages/thread/ConversationSheets';
const ATTACH = 'messages/compose/AttachSheets';

/**
 * Arabic lines write numbers in Arabic digits, as in "١٥ دقيقة", or leave them to the noun, as
 * "ساعة" does for one hour.
 */
export const chat: readonly CopyLine[] = [
  ['Message unsent', 'تم سحب الرسالة', ROW],
  [
    'This message is locked. Enter your Message PIN or refresh to try again.',
    'هذي الرسالة مقفلة. اكتب رمز الرسائل أو حدّث وحاول مرة ثانية.',
    ROW,
  ],
  [
    'This message is locked. It may open on the device that you used before.',
    'هذي الرسالة مقفلة. ممكن تنفتح على جهازك اللي قبل.',
    ROW,
  ],
  ['Location', 'الموقع', ROW],
  ['View location', 'شوف الموقع', ROW],
  ['View live location', 'شوف الموقع المباشر', ROW],
  ['Live location ended', 'انتهى الموقع المباشر', ROW],
  ['❤️ Love', '❤️ حبيته', MESSAGE],
  ['👍 Like', '👍 عجبني', MESSAGE],
  ['👎 Dislike', '👎 ما عجبني', MESSAGE],
  ['😂 Laugh', '😂 يضحّك', MESSAGE],
  ['😮 Surprised', '😮 فاجأني', MESSAGE],
  ['😢 Sad', '😢 حزين', MESSAGE],
  ['Reply', 'رد', MESSAGE],
  ['Forward', 'إعادة توجيه', MESSAGE],
  ['Pin', 'تثبيت', MESSAGE],
  ['Unpin', 'إلغاء التثبيت', MESSAGE],
  ['Edit', 'تعديل', MESSAGE],
  ['Unsend', 'سحب الرسالة', MESSAGE],
  ['Search messages', 'ابحث في الرسائل', MENU],
  ['Rename group', 'غيّر اسم المجموعة', MENU],
  ['Pin conversation', 'ثبّت المحادثة', MENU],
  ['Report', 'إبلاغ', MENU],
  ['Hide conversation', 'إخفاء المحادثة', MENU],
  ['Save', 'حفظ', MENU],
  ['Search all history', 'ابحث في السجل كله', 'messages/thread/MessageSearch'],
  ['Stop sharing live location', 'وقّف مشاركة الموقع المباشر', 'messages/compose/Composer'],
  ['15 minutes', '١٥ دقيقة', ATTACH],
  ['1 hour', 'ساعة', ATTACH],
  ['8 hours', '٨ ساعات', ATTACH],
  ['Search', 'بحث', ATTACH],
];
