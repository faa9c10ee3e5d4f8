const HANDLES_AND_LINKS = /@[A-Za-z0-9_.]+|https?:\/\/\S+/g;
const LETTER = /\p{L}/u;
const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff]/;

/** Whether the first letter that belongs to neither a handle nor a link is a right-to-left one. */
export function isRightToLeft(text: string): boolean {
  if (!RIGHT_TO_LEFT.test(text)) return false;
  const letter = LETTER.exec(text.replace(HANDLES_AND_LINKS, ' '));
  return letter !== null && RIGHT_TO_LEFT.test(letter[0]);
}

/** Marks that keep a name and the text behind it each in its own direction on one line. */
export function authorLine(name: string, text: string) {
  const rightToLeft = isRightToLeft(name);
  return {
    rightToLeft,
    mark: rightToLeft ? '\u200f' : '\u200e',
    open: isRightToLeft(text) ? '\u2067' : '\u2066',
    close: '\u2069',
  };
}
