/** The sentence of a notification, for the inbox and for what the server sends to a closed app. */
import { counted, type Pair, sentence } from '@/design/sentence';
import { type NotificationItem, type NotificationType, ofType } from './notification';

/**
 * Only the English form is required. A phrase without Arabic forms is shown in English to Arabic
 * readers as well.
 */
type Phrase = readonly [en: string, masculine?: string, feminine?: string];

/**
 * `reaction` is missing because `reactionPhrase` composes its words from the kind and the post.
 * Any other new type fails to compile until it has a phrase here.
 */
export const NOTIFICATION_PHRASES: Readonly<Record<Exclude<NotificationType, 'reaction'>, Phrase>> = {
  mention: ['mentioned you', 'ذكرك', 'ذكرتك'],
  tag: ['tagged you', 'سوّى لك تاق', 'سوّت لك تاق'],
  comment: ['commented'],
  follow: ['followed you'],
  friend_request: ['wants to be friends'],
  friend_accept: ['is now your friend'],
  post_screenshot: ['took a screenshot of your post'],
  post_photo_capture: ['tried to screenshot your photo', 'حاول يصوّر صورتك', 'حاولت تصوّر صورتك'],
  post_rezemb: ['re-zembed your post', 'سوى ريزمب لزمبتك', 'سوت ريزمب لزمبتك'],
  dm_message: ['sent you a message'],
  dm_screenshot: ['took a screenshot of your chat'],
  birthday: ['has a birthday today'],
  leaderboard_bonus: ['unlocked a bonus'],
  post_alert: ['shared a new moment'],
  profile_visit: ['visited your profile'],
  memorial: ['has passed away. May Allah have mercy on them'],
  support_request: ['wrote to Support', 'كتب للدعم', 'كتبت للدعم'],
  support_reply: ['answered you in Support', 'ردّ عليك في الدعم', 'ردّت عليك في الدعم'],
  boof_reply: ['replied to your Poof', 'ردّ على بوفك', 'ردّت على بوفك'],
  boof_reaction: ['reacted to your Poof', 'تفاعل مع بوفك', 'تفاعلت مع بوفك'],
  boof_capture: ['took a screenshot of your Poof', 'صوّر شاشة بوفك', 'صوّرت شاشة بوفك'],
};

/**
 * Replaces the usual phrase of a `boof_reply` when the actor isn't the viewer in the link: with
 * `?viewer=7`, actor 7 "replied to your Poof", while actor 9 "answered you about their Poof".
 */
const AUTHORS_ANSWER: Phrase = ['answered you about their Poof', 'ردّ عليك في بوفه', 'ردّت عليك في بوفها'];

/** Whoever takes it for a message to them alone answers everybody. */
const TO_GROUP: Phrase = ['sent a message to your group', 'أرسل رسالة لمجموعتكم', 'أرسلت رسالة لمجموعتكم'];

/** The link names the thread by its viewer: whoever else writes there is the author of the Poof. */
const isAuthorsAnswer = ({ type, linkHref, actorId }: NotificationItem): boolean =>
  type === 'boof_reply' && !!linkHref?.includes('?viewer=') && !linkHref.endsWith(`?viewer=${actorId}`);

/**
 * Each verb is written so that the post's name can follow it directly, as in "laughed at your
 * photo". A kind that isn't listed becomes "reacted to".
 */
export const REACTION_VERBS: Record<string, string | undefined> = {
  smile: 'smiled at',
  laugh: 'laughed at',
  grin: 'laughed at',
  shock: 'was shocked by',
  sad: 'frowned at',
  heart: 'loved',
};

const POSTS_BY_KIND: Record<string, string | undefined> = {
  photo: 'your photo',
  voice_note: 'your voice note',
  sleep_end: 'your wake up',
  sleep_start: 'your sleep post',
};

const POSTS_BY_TARGET: Record<string, string | undefined> = {
  track: 'your song',
  movie: 'your movie',
  show: 'your show',
  episode: 'your show',
  game: 'your game',
};

/**
 * A plain post counts only while it has no target; the two quote kinds count even with one. The
 * sign at the end of the row follows this test too, so a change here alters both the words and the
 * picture.
 */
export const isAboutThought = ({ postKind, postTargetType }: NotificationItem): boolean =>
  (postKind === 'post' && !postTargetType) || postKind === 'quote' || postKind === 'character_quote';

/** What the phrase of a reaction calls the post. */
export function postTitle(item: NotificationItem): string {
  const { postKind, postTargetType, targetTitle } = item;
  // A title counts only together with a target type, and it then stands alone, without "your".
  if (postTargetType && targetTitle) return targetTitle;
  // The kind is asked before the target. Missing values become an empty key, which neither table
  // has.
  const known = POSTS_BY_KIND[postKind ?? ''] ?? POSTS_BY_TARGET[postTargetType ?? ''];
  if (known) return known;
  if (!isAboutThought(item)) return 'your post';
  // Only a plain post can be called a check-in here; a quote stays a thought even if it is marked
  // as one.
  return postKind === 'post' && item.postIsCheckin ? 'your check-in' : 'your thought';
}

/**
 * `||` rather than `??`, so that an empty display name also gives way to `actorName`.
 */
export const actorName = (item: NotificationItem): string => item.actorDisplayName || item.actorName;

/** Who did it: one name, or those who reacted to one post. */
export function actorLabel(item: NotificationItem, arabic = false): string {
  const name = actorName(item);
  const { otherCount = 0 } = item;
  // Only reactions are gathered into one entry; for other types `otherCount` is ignored.
  if (item.type !== 'reaction' || otherCount <= 0) return name;
  // A second name of nothing but spaces counts as no second name.
  const second = item.secondActorName?.trim();
  const say = (...pair: Pair) => sentence(pair, arabic);
  if (second && otherCount === 1) return say('{name} and {second}', '{name} و{second}', { name, second });
  // `otherCount` includes the second person. With a second name and 3 others this gives "A, B and
  // 2 others", without one "A and 3 others". It can't reach 0, because one other person with a
  // name was answered above.
  const count = second ? otherCount - 1 : otherCount;
  const others: Pair = [
    count === 1 ? '1 other' : '{count} others',
    counted(count, 'شخص ثاني', 'شخصين', '{count} أشخاص', '{count} شخص'),
    { count },
  ];
  return second
    ? say('{name}, {second} and {others}', '{name} و{second} و{others}', { name, second, others })
    : say('{name} and {others}', '{name} و{others}', { name, others });
}

function reactionPhrase(item: NotificationItem): string {
  const isGroup = (item.otherCount ?? 0) > 0;
  // Sheep are sent to the person, so neither a verb nor the post's title is used.
  if (item.content === 'sheep') return isGroup ? 'sent you sheep' : 'sent you a sheep';
  // A group always gets "reacted to", as `content` holds just one kind. A `heart` on a photo reads
  // "loved your photo" from one person and "reacted to your photo" once `otherCount` is above 0.
  const verb = isGroup ? undefined : REACTION_VERBS[item.content ?? ''];
  return `${verb ?? 'reacted to'} ${postTitle(item)}`;
}

/** What they did. */
export function phraseOf(item: NotificationItem, arabic: boolean): string {
  if (item.type === 'reaction') return reactionPhrase(item);
  const known = item.isToGroup ? TO_GROUP : ofType(NOTIFICATION_PHRASES, item.type);
  // The author's answer is tested last and wins over both the group's phrase and the table.
  const phrase = isAuthorsAnswer(item) ? AUTHORS_ANSWER : known;
  // A type that this app doesn't know has no phrase. The result is then an empty string, not an
  // error.
  const [english = '', masculine, feminine] = phrase ?? [];
  // Any gender other than `female`, a missing one included, takes the masculine form.
  const inArabic = item.actorGender === 'female' ? feminine : masculine;
  if (arabic && inArabic) return inArabic;
  const { visitCount = 1 } = item;
  // Only visits are counted, and only from the second on: 3 gives "visited your profile 3 times",
  // 1 adds nothing.
  return item.type === 'profile_visit' && visitCount > 1 ? `${english} ${visitCount} times` : english;
}

/**
 * The `content` of a reaction is its kind, not text to be read, so it must not appear as an
 * excerpt.
 */
export const excerptOf = ({ type, content }: NotificationItem): string =>
  (type !== 'reaction' && content) || '';
