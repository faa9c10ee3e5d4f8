import { searchable } from '@/core/searchable';

export const soughtWords = (query: string): string[] => searchable(query).split(/\s+/).filter(Boolean);

/** Whoever writes an Arabic word with its article also means it without. */
export const withoutArticle = (word: string): string => word.replace(/^ال(?=...)/, '');

/** Whether every word of a search stands in one of the texts. */
export function fits(query: string, ...texts: string[]): boolean {
  const text = searchable(texts.join(' '));
  return soughtWords(query).every((word) => text.includes(withoutArticle(word)));
}

/**
 * How people name the kinds of posts when they look for them: as the app does, and in the plural, in which the singular
 * mostly stands as well.
 */
const KIND_WORDS: Record<string, string> = {
  photo: 'photos pictures صورة',
  video: 'videos فيديوهات',
  sticker: 'stickers ستكرات ستيكرات',
  character_quote: 'quotes اقتباسات',
  voice_note: 'voice notes recordings فويسات صوتية',
  sleep_start: 'sleep نوم',
  sleep_end: 'sleep awake نوم',
  track: 'songs music listening أغنية أغاني موسيقى',
  movie: 'movies films watching فيلم أفلام',
  show: 'shows series watching مسلسلات',
  episode: 'shows series episodes watching مسلسلات حلقة حلقات',
  book: 'books reading كتاب كتب',
  game: 'games playing لعبة ألعاب',
  checkin: 'check-in checkin تسجيل مكان',
  poll: 'polls تصويت',
};

/** The same as they are compared, by kind, for the database to look up. */
export const SOUGHT_KINDS = JSON.stringify(
  Object.fromEntries(Object.entries(KIND_WORDS).map(([kind, words]) => [kind, searchable(words)])),
);

/** What is left to find a sleep post by while its author hides the city in which they sleep. */
export const SLEEP_WORDS = searchable(KIND_WORDS.sleep_start);

export const kindWords = (...kinds: (string | null | undefined | false)[]) =>
  kinds.map((kind) => KIND_WORDS[kind || ''] ?? '').join(' ');
