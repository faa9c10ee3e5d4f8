import { searchable } from '@/core/searchable';

export const soughtWords = (query: string): string[] => searchable(query).split(/\s+/).filter(Boolean);

/** Whoever writes an Arabic word with its article also means it without. */
export const withoutArticle = (word: string): string => word.replace(/^ال(?=...)/, '');

/** Whether every word of a search stands in one of the texts. */
export function fits(query: string, ...texts: string[]): boolean {
  const text = searchable(texts.join(' '));
  return soughtWords(query).every((word) => text.includes(withoutArticle(word)));
}

/** How people name the kinds of posts when they look for them. */
const KIND_WORDS: Record<string, string> = {
  photo: 'photo picture صورة',
  video: 'video فيديو',
  sticker: 'sticker ستكر',
  character_quote: 'quote اقتباس',
  voice_note: 'voice recording صوت',
  sleep_start: 'sleep نوم',
  sleep_end: 'sleep awake نوم',
  track: 'song music listening أغنية موسيقى',
  movie: 'movie film watching فيلم',
  show: 'show series watching مسلسل',
  episode: 'show series episode watching مسلسل حلقة',
  book: 'book reading كتاب',
  game: 'game playing لعبة',
};

/** What is left to find a sleep post by while its author hides the city in which they sleep. */
export const SLEEP_WORDS = searchable(KIND_WORDS.sleep_start);

export const kindWords = (...kinds: (string | null | undefined)[]) =>
  kinds.map((kind) => KIND_WORDS[kind ?? ''] ?? '').join(' ');
