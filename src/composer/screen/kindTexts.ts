/*
 * Holds the wording that depends on a part's kind: menu labels, screen titles, placeholders, the
 * notice about a kept draft and the one-line summary of a part. Most functions are handed the
 * reader's `copy` or `pick`; `keptAt` uses the imported `copy` instead, so its callers need not
 * supply one.
 */
import type { CopyChooser } from '@/design/copy';
import { copy } from '@/design/readersLanguage';
import type { Pair } from '@/design/sentence';
import type { ComposerKind, PostDraft } from '../draft/postDraft';
import type { WatchingSource } from '../slots/candidates';

/** How a chain names its kinds of parts. */
export const KIND_LABELS: Record<ComposerKind, Pair> = {
  thought: ['Text post', 'ثوت نصي'],
  photo: ['Photo post', 'ثوت بصورة'],
  listening: ['Listening', 'أسمع'],
  watching: ['Watching', 'أتابع'],
  playing: ['Playing', 'ألعب'],
  checkin: ['Check in', 'تسجيل مكان'],
  quote: ['Quote', 'اقتباس'],
  voice: ['Voice note', 'فويس'],
  sticker: ['Sticker', 'ستيكر'],
};

/**
 * Has no entry for `thought`, which `composerTitle` answers before it looks here.
 */
const TITLES = {
  photo: 'Photo',
  listening: 'Listening',
  watching: 'Watching',
  playing: 'Playing',
  checkin: 'Check in',
  quote: 'Quote',
  voice: 'Voice',
  sticker: 'Sticker',
};

/**
 * `source` counts only for `watching`, where a book turns the title into "Reading"; a show or a
 * movie leaves it at "Watching".
 */
export function composerTitle(
  kind: ComposerKind,
  source: WatchingSource,
  { copy }: Pick<CopyChooser, 'copy'>,
): string {
  if (kind === 'thought') return copy('Zemba', 'زمبة');
  return kind === 'watching' && source === 'book' ? copy('Reading', 'أقرأ') : TITLES[kind];
}

/** Tells where a draft is found again that was begun as this kind. */
export function keptAt(kind: ComposerKind, continues: boolean): string {
  if (continues) {
    return copy('It is saved. Add to the thread to try again.', 'انحفظت. أضف للسلسلة وجرّب مرة ثانية.');
  }
  // The source is fixed to `show`, so a draft about a book is also said to be under "Watching".
  const place = composerTitle(kind, 'show', { copy });
  return copy('It is saved. Open {place} to try again.', 'انحفظت. افتح {place} وجرّب مرة ثانية.', { place });
}

const PLACEHOLDERS = {
  thought: "What's on your mind?",
  photo: 'Caption your photo',
  listening: "How's the music?",
  playing: "How's the game?",
  checkin: "What's up here?",
  quote: 'Add a caption',
  voice: 'Say something about it…',
  sticker: 'Add a caption',
};

/**
 * Kept apart from `PLACEHOLDERS` because the question for `watching` depends on the source.
 */
const WATCHING_PLACEHOLDERS: Record<WatchingSource, Pair> = {
  show: ["How's the show?", 'وش رأيك بالمسلسل؟'],
  movie: ["How's the movie?", 'وش رأيك بالفيلم؟'],
  book: ["How's the book?", 'وش رأيك بالكتاب؟'],
};

export const captionPlaceholder = (kind: ComposerKind, source: WatchingSource, { pick }: CopyChooser) =>
  kind === 'watching' ? pick(WATCHING_PLACEHOLDERS[source]) : PLACEHOLDERS[kind];

/** A part in its writer's own words; empty when it has none. */
export const previewOf = ({ body, place, selected }: PostDraft): string =>
  body.trim() || place.trim() || selected?.title || '';

/**
 * The first match wins, and the writer's words go before any attachment. A blank body with the
 * place "Harbour" and two photos gives "Harbour"; without the place it gives "Photo", as a video
 * does too.
 */
export function summaryOf(part: PostDraft, { copy, pick }: Pick<CopyChooser, 'copy' | 'pick'>): string {
  if (previewOf(part)) return previewOf(part);
  if (part.photos.length > 0 || part.video) return copy('Photo', 'صورة');
  if (part.sticker) return pick(KIND_LABELS.sticker);
  return part.voice ? pick(KIND_LABELS.voice) : copy('Empty post', 'ثوت فاضي');
}
