import { inWesternDigits } from './digits';

/**
 * Forms that are compared as others: marks that turn the direction, which come along when a name is copied, the alef of
 * the Quran, the letters of a Persian keyboard, Arabic digits, and what counts for nothing: apostrophes, which few write
 * who look for something, and quotation marks, which stand around what is sought as often as around what is there. A list
 * for regular expressions and GLOB alike.
 */
export const TURNED_FORMS = '\'‘’"“”„«»\u061c\u200c\u200e\u200f\u202a-\u202e\u2066-\u2069ٱکی٠-٩۰-۹';

/** The beginning of names such as Abdullah, which people write as two words or as one. They are compared as one. */
export const PARTED_NAME = 'عبد ا';

/**
 * Words as they are compared: without case, accents, vowel marks, and with one form of each Arabic letter. A hyphen parts
 * them as a blank does: the family Al-Otaibi is looked for as "otaibi", and written with either.
 */
export const searchable = (text: string): string =>
  inWesternDigits(text.normalize('NFKD'))
    .replace(/[\p{M}'‘’"“”„«»\u0640\u061c\u200c\u200e\u200f\u202a-\u202e\u2066-\u2069]/gu, '')
    .replace(/[\s\p{Pd}]+/gu, ' ')
    .toLowerCase()
    .replace(/ٱ/g, 'ا')
    .replace(/ک/g, 'ك')
    .replace(/[ىی]/g, 'ي')
    .replace(/ة/g, 'ه')
    .replace(/(^|\s)عبد\s+(?=ا)/g, '$1عبد');
