import { copy } from '@/design/readersLanguage';
import type { PostDraft } from '../draft/postDraft';
import type { ComposeSelection } from '../draft/selection';
import type { Terms } from '../screen/offers';
import { parcelOf } from './parcel';

const idOf = (selection: ComposeSelection | null) =>
  selection && (selection.bookId ?? selection.trackId ?? selection.targetId);

/** Every text, number and address that a request names. */
function namedIn(body: object): Set<string> {
  const named = new Set<string>();
  JSON.stringify(body, (_field, value) => {
    if (typeof value !== 'object') named.add(String(value));
    return value;
  });
  return named;
}

/**
 * What a part holds and its post would not, in words for its writer. It asks the request itself, so that nothing can
 * be left behind unseen, for whichever reason: a sticker that takes the photos' place, or a quote that was a thought
 * with further ones.
 */
export function leftOut(terms: Terms, part: PostDraft): string[] {
  const { body } = parcelOf(terms, part);
  const named = namedIn(body);
  const isMissing = (value: unknown) =>
    value !== null && value !== undefined && String(value).trim() !== '' && !named.has(String(value).trim());
  const { photos, video, voice, sticker, selected, quoteTitle, poll } = part;
  const quoted = (text: string) => copy('“{text}”', '«{text}»', { text: text.trim() });

  const things: [isLost: boolean, name: string][] = [
    [photos.some(({ uri }) => isMissing(uri)), copy('Photos', 'الصور')],
    [isMissing(video?.uri), copy('Video', 'الفيديو')],
    [isMissing(voice?.uri), copy('Voice note', 'الفويس')],
    [isMissing(sticker?.id), copy('Sticker', 'الستيكر')],
    [isMissing(idOf(selected)), selected?.title ?? ''],
    [isMissing(idOf(quoteTitle)), quoteTitle?.title ?? ''],
    [poll.some(isMissing), copy('Poll', 'التصويت')],
    [part.commentsDisabled && body.commentsDisabled !== true, copy('Comments turned off', 'إيقاف التعليقات')],
  ];
  const texts = [part.body, part.place, part.character, ...part.followUps].filter(isMissing).map(quoted);
  return [...things.flatMap(([isLost, name]) => (isLost ? [name] : [])), ...texts];
}
