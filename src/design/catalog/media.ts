/*
 * Pairs the English texts for taking and choosing media, for stickers and GIFs, and for voice
 * recording with their Arabic. It is plain data: `entriesOf` makes each line an entry found by its
 * exact English, with the remaining strings as the views that show it. A change to the English
 * here therefore has to go together with the literal on screen. As index.ts says, an area joins
 * the catalogue through its line in `areas.ts`.
 */
import type { CopyLine } from './entries';

/**
 * View paths are written below src/ and without a file ending. Those that several lines share are
 * constants, while a view with a single line here has its path in that line. Spell a path the same
 * way in each area: when `entriesOf` joins the views of a repeated text, its Set drops only
 * strings that are equal.
 */
const PICK = 'media/pickMedia';
const STICKERS = 'media/stickers/StickerPicker';
const VOICE = 'media/voice/VoiceRecorder';

/**
 * Near twins such as 'on this device' and 'on this phone' need a line each, because the lookup
 * compares whole strings. Limits are part of the wording: a photo limit other than 20 MB means
 * changing the English, the Arabic with its ٢٠, and the literal in the view. Names in braces would
 * not be filled from here, since lookedUp.ts builds its finders from the failures and labels areas
 * alone.
 */
export const media: readonly CopyLine[] = [
  [
    'Your browser allows this only where the address begins with https.',
    'المتصفح ما يسمح بهذا إلا إذا كان العنوان يبدأ بـ https.',
    VOICE,
  ],
  ['Camera access is needed to take a photo.', 'نحتاج إذن الكاميرا عشان تصوّر.', PICK],
  [
    'To take a photo, Zemb also needs access to the photos and files on this phone.',
    'عشان تصوّر، نحتاج بعد إذن الصور والملفات في جوالك.',
    PICK,
  ],
  ['This photo is too large. Photos can be up to 20 MB.', 'الصورة أكبر من المسموح. الحد ٢٠ ميجابايت.', PICK],
  [
    'This file is not a photo that Zemb can show, or it is damaged. Save it as a JPEG, or choose another one.',
    'هذا الملف مو صورة يقدر زمب يعرضها، أو إنه تالف. احفظه بصيغة JPEG أو اختر غيره.',
    PICK,
  ],
  [
    'This file is not a video that Zemb can play, or it is damaged. Save it as an MP4, or choose another one.',
    'هذا الملف مو فيديو يقدر زمب يشغّله، أو إنه تالف. احفظه بصيغة MP4 أو اختر غيره.',
    PICK,
  ],
  [
    'There is no room left on this device. Delete something, then try again.',
    'ما بقى مكان في جهازك. احذف شي وحاول مرة ثانية.',
    PICK,
  ],
  [
    'There is no room left on this phone. Delete something, then try again.',
    'ما بقى مكان في جوالك. احذف شي وحاول مرة ثانية.',
    PICK,
  ],
  ['Copied, ready to paste', 'نسخناه، الصقه وين ما تبي', 'media/share'],
  ['Everyday', 'يومي', STICKERS],
  ['Desert friends', 'أصحاب الصحراء', STICKERS],
  ['Recent', 'الأخيرة', STICKERS],
  ['Add to my stickers', 'أضف لستيكراتي', STICKERS],
  ['Not available on your account', 'مو متاح لحسابك', STICKERS],
  ['Recent GIFs', 'آخر الصور المتحركة', 'media/stickers/GifSearch'],
  ['Record', 'سجّل', VOICE],
  ['Record again', 'سجّل من جديد', VOICE],
  ['Stop recording', 'وقّف التسجيل', VOICE],
  ['Preview', 'معاينة', VOICE],
  ['Use recording', 'استخدم التسجيل', VOICE],
  ['A call has the microphone. Record once it is over.', 'المايك مشغول بمكالمة. سجّل بعد ما تخلص.', VOICE],
  [
    'No microphone is free. Connect one, or close the program that uses it, and try again.',
    'ما فيه مايك فاضي. وصّل واحد، أو سكّر البرنامج اللي يستخدمه، وحاول مرة ثانية.',
    VOICE,
  ],
];
