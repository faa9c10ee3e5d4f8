import { failureIn, labelIn } from './catalog/arabic';
import { resolveCopy, translated } from './publication/store';
import { type Pair, sentence, withoutMarks } from './sentence';

/** Kept by `appearance`. It stands apart so that stores can ask for a text without importing a view. */
export const reader = { locale: 'en' };

/**
 * A text in the language in force, for code that stands outside a view: an English text of the catalogue, a failure
 * with values in it, or a pair, `inReadersLanguage(['Report {name}', 'بلّغ عن {name}', { name }])`.
 */
export function inReadersLanguage(text: string | Pair): string {
  const arabic = reader.locale.startsWith('ar');
  const pair = typeof text === 'string' ? arabic && failureIn(text) : text;
  return pair ? sentence(pair, arabic, resolveCopy) : translated(String(text), reader.locale);
}

/** A text in the language in force, written in both where it is needed, as with `useCopy` in a view. */
export const copy = (...pair: Pair): string => inReadersLanguage(pair);

/** What a screen reader says of a control whose label stands in English in the code. */
export function labelFor(locale: string, label: string): string {
  const whole = translated(label, locale);
  const made = whole === label && locale === 'ar' && labelIn(label);
  return made ? withoutMarks(sentence(made, true)) : whole;
}
