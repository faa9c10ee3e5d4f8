import { resolveCopy, translated } from './publication/store';
import { type Pair, sentence } from './sentence';

/** Kept by `appearance`. It stands apart so that stores can ask for a text without importing a view. */
export const reader = { locale: 'en' };

/**
 * A text in the language in force, for code that stands outside a view: an English text of the catalogue, or a pair
 * with its values, `inReadersLanguage(['Report {name}', 'بلّغ عن {name}', { name }])`.
 */
export const inReadersLanguage = (text: string | Pair): string =>
  typeof text === 'string'
    ? translated(text, reader.locale)
    : sentence(text, reader.locale.startsWith('ar'), resolveCopy);
