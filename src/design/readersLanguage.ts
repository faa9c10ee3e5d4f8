import { translated } from './publication/store';

/** Kept by `appearance`. It stands apart so that stores can ask for a text without importing a view. */
export const reader = { locale: 'en' };

/** An English text of the catalogue in the language in force, for code that stands outside a view. */
export const inReadersLanguage = (text: string): string => translated(text, reader.locale);
