// What a phone says of a notification, in the language of whoever gets it. The inbox has a wording of its own, in which
// most phrases are English for everybody.
import { inWrittenOrder, startsRightToLeft } from '@/design/scripts';
import { counted, type Pair, sentence, setApart } from '@/design/sentence';
import type { NotificationItem } from '@/inbox/notification';
import { actorLabel, excerptOf, phraseOf, postTitle } from '@/inbox/phrases';

type Forms = readonly [masculine: string, feminine: string];

/**
 * A type without an entry is not an error: its wording then comes from the inbox's phrases, asked
 * for in Arabic.
 */
const ARABIC: Record<string, Forms | undefined> = {
  comment: ['علّق', 'علّقت'],
  follow: ['صار يتابعك', 'صارت تتابعك'],
  friend_request: ['أرسل لك طلب صداقة', 'أرسلت لك طلب صداقة'],
  friend_accept: ['صار صديقك', 'صارت صديقتك'],
  post_screenshot: ['صوّر شاشة ثوتك', 'صوّرت شاشة ثوتك'],
  dm_message: ['أرسل لك رسالة', 'أرسلت لك رسالة'],
  dm_screenshot: ['صوّر شاشة محادثتكم', 'صوّرت شاشة محادثتكم'],
  birthday: ['عيد ميلاده اليوم', 'عيد ميلادها اليوم'],
  leaderboard_bonus: ['فتح مكافأة', 'فتحت مكافأة'],
  post_alert: ['نزّل ثوت جديد', 'نزّلت ثوت جديد'],
  profile_visit: ['زار ملفك', 'زارت ملفك'],
  memorial: ['انتقل إلى رحمة الله', 'انتقلت إلى رحمة الله'],
};

/**
 * Also the fallback for a reaction that has no verb of its own below, so an unknown one still
 * gives a full sentence.
 */
const REACTED: Forms = ['تفاعل مع {post}', 'تفاعلت مع {post}'];
const REACTIONS: Record<string, Forms | undefined> = {
  smile: ['ابتسم لـ{post}', 'ابتسمت لـ{post}'],
  laugh: ['ضحك على {post}', 'ضحكت على {post}'],
  grin: ['ضحك على {post}', 'ضحكت على {post}'],
  shock: ['انصدم من {post}', 'انصدمت من {post}'],
  sad: ['زعل على {post}', 'زعلت على {post}'],
  heart: ['حبّ {post}', 'حبّت {post}'],
  sheep: ['أرسل لك خروف', 'أرسلت لك خروف'],
};

/** By what the English phrase calls the post. The title of a film or song stays as it is. */
const POSTS: Record<string, string | undefined> = {
  'your photo': 'صورتك',
  'your voice note': 'فويسك',
  'your wake up': 'صحوتك',
  'your sleep post': 'نومتك',
  'your song': 'أغنيتك',
  'your movie': 'فيلمك',
  'your show': 'مسلسلك',
  'your game': 'لعبتك',
  'your check-in': 'مكانك',
  'your thought': 'ثوتك',
  'your post': 'ثوتك',
};

/**
 * Reactions are worded first, since they depend on the post and on how many took part. Other types
 * need only the gender, where anything but 'female' takes the masculine form, and a count for
 * visits.
 */
function arabicPhrase(item: NotificationItem): string {
  const { type, content, visitCount = 1, otherCount = 0 } = item;
  const byGender = ([masculine, feminine]: Forms) => (item.actorGender === 'female' ? feminine : masculine);
  if (type === 'reaction') {
    const title = postTitle(item);
    // Once others have joined in, the single verb no longer fits everybody: a heart with three
    // others becomes the general plural. Sheep keep their own plural, which names no post.
    const several = content === 'sheep' ? 'أرسلوا لك خرفان' : 'تفاعلوا مع {post}';
    const line = otherCount > 0 ? several : byGender(REACTIONS[content ?? ''] ?? REACTED);
    // The lookup goes by the exact English title, so 'your photo' turns Arabic while a film called
    // 'Tides' is not found and passes through. If the English phrases change, the keys of POSTS
    // must follow.
    return sentence(['', line, { post: POSTS[title] ?? title }], true);
  }
  // The forms above speak to one reader, so what went to a group takes the inbox's phrase instead.
  const forms = item.isToGroup ? undefined : ARABIC[type];
  if (!forms) return phraseOf(item, true);
  if (type !== 'profile_visit' || visitCount === 1) return byGender(forms);
  // A single visit has returned already, hence the empty form for one. Arabic has a dual for two,
  // a plural for three to ten, and the singular again from eleven: 12 visits end in '12 مرة'.
  return `${byGender(forms)} ${counted(visitCount, '', 'مرتين', `${visitCount} مرات`, `${visitCount} مرة`)}`;
}

const NUDGE: Pair = ['is waiting for you at the table', 'الطاولة تنتظرك'];

export function wordsOf(item: NotificationItem, arabic: boolean): { title: string; body: string } {
  const told = arabic ? arabicPhrase(item) : phraseOf(item, false);
  // A nudge is worded here in both languages, and replaces whatever the lookup before it gave.
  const phrase = item.type === 'table_nudge' ? sentence(NUDGE, arabic) : told;
  // The excerpt may run the other way than the phrase, so it is set apart according to the
  // phrase's direction. When there is none, the body is the phrase alone, without a trailing
  // colon.
  const excerpt = setApart(inWrittenOrder(excerptOf(item)), startsRightToLeft(phrase));
  return { title: actorLabel(item, arabic), body: excerpt ? `${phrase}: ${excerpt}` : phrase };
}
