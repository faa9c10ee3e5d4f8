/** An Arabic keyboard types digits of its own, also for a code or a date that is read as 0 to 9. */
export const inWesternDigits = (text: string): string =>
  text.replace(/[\u0660-\u0669\u06F0-\u06F9]/g, (digit) => String(digit.charCodeAt(0) & 15));

/** A username or address without what comes along where Arabic is written: other digits, and marks that nobody sees. */
export const inPlainLetters = (text: string): string =>
  inWesternDigits(text)
    .replace(/\p{Cf}/gu, '')
    .trim();

/** The name or address that somebody signs in with. Everywhere else in the app a username has the sign before it. */
export const signInName = (text: string): string => inPlainLetters(text).replace(/^@/, '');

/** The digits of a code or number alone: people write it in groups, as "123 456", and copy marks along that nobody sees. */
export const westernDigits = (text: string): string => inWesternDigits(text).replace(/[^0-9]/g, '');
