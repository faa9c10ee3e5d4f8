// The classes are written out as code points, so that phone and browser agree: their engines know different versions
// of Unicode, and \p{…} would follow each its own.

/** Unicode property Extended_Pictographic. */
const pictographic =
  '\u00a9\u00ae\u203c\u2049\u2122\u2139\u2194-\u2199\u21a9-\u21aa\u231a-\u231b\u2328\u23cf' +
  '\u23e9-\u23f3\u23f8-\u23fa\u24c2\u25aa-\u25ab\u25b6\u25c0\u25fb-\u25fe\u2600-\u2604\u260e\u2611' +
  '\u2614-\u2615\u2618\u261d\u2620\u2622-\u2623\u2626\u262a\u262e-\u262f\u2638-\u263a\u2640\u2642' +
  '\u2648-\u2653\u265f-\u2660\u2663\u2665-\u2666\u2668\u267b\u267e-\u267f\u2692-\u2697\u2699' +
  '\u269b-\u269c\u26a0-\u26a1\u26a7\u26aa-\u26ab\u26b0-\u26b1\u26bd-\u26be\u26c4-\u26c5\u26c8' +
  '\u26ce-\u26cf\u26d1\u26d3-\u26d4\u26e9-\u26ea\u26f0-\u26f5\u26f7-\u26fa\u26fd\u2702\u2705' +
  '\u2708-\u270d\u270f\u2712\u2714\u2716\u271d\u2721\u2728\u2733-\u2734\u2744\u2747\u274c\u274e' +
  '\u2753-\u2755\u2757\u2763-\u2764\u2795-\u2797\u27a1\u27b0\u27bf\u2934-\u2935\u2b05-\u2b07' +
  '\u2b1b-\u2b1c\u2b50\u2b55\u3030\u303d\u3297\u3299\u{1f004}\u{1f02c}-\u{1f02f}\u{1f094}-\u{1f09f}' +
  '\u{1f0af}-\u{1f0b0}\u{1f0c0}\u{1f0cf}-\u{1f0d0}\u{1f0f6}-\u{1f0ff}\u{1f170}-\u{1f171}' +
  '\u{1f17e}-\u{1f17f}\u{1f18e}\u{1f191}-\u{1f19a}\u{1f1ae}-\u{1f1e5}\u{1f201}-\u{1f20f}\u{1f21a}' +
  '\u{1f22f}\u{1f232}-\u{1f23a}\u{1f23c}-\u{1f23f}\u{1f249}-\u{1f25f}\u{1f266}-\u{1f321}' +
  '\u{1f324}-\u{1f393}\u{1f396}-\u{1f397}\u{1f399}-\u{1f39b}\u{1f39e}-\u{1f3f0}\u{1f3f3}-\u{1f3f5}' +
  '\u{1f3f7}-\u{1f3fa}\u{1f400}-\u{1f4fd}\u{1f4ff}-\u{1f53d}\u{1f549}-\u{1f54e}\u{1f550}-\u{1f567}' +
  '\u{1f56f}-\u{1f570}\u{1f573}-\u{1f57a}\u{1f587}\u{1f58a}-\u{1f58d}\u{1f590}\u{1f595}-\u{1f596}' +
  '\u{1f5a4}-\u{1f5a5}\u{1f5a8}\u{1f5b1}-\u{1f5b2}\u{1f5bc}\u{1f5c2}-\u{1f5c4}\u{1f5d1}-\u{1f5d3}' +
  '\u{1f5dc}-\u{1f5de}\u{1f5e1}\u{1f5e3}\u{1f5e8}\u{1f5ef}\u{1f5f3}\u{1f5fa}-\u{1f64f}' +
  '\u{1f680}-\u{1f6c5}\u{1f6cb}-\u{1f6d2}\u{1f6d5}-\u{1f6e5}\u{1f6e9}\u{1f6eb}-\u{1f6f0}' +
  '\u{1f6f3}-\u{1f6ff}\u{1f7da}-\u{1f7ff}\u{1f80c}-\u{1f80f}\u{1f848}-\u{1f84f}\u{1f85a}-\u{1f85f}' +
  '\u{1f888}-\u{1f88f}\u{1f8ae}-\u{1f8af}\u{1f8bc}-\u{1f8bf}\u{1f8c2}-\u{1f8cf}\u{1f8d9}-\u{1f8ff}' +
  '\u{1f90c}-\u{1f93a}\u{1f93c}-\u{1f945}\u{1f947}-\u{1f9ff}\u{1fa58}-\u{1fa5f}\u{1fa6e}-\u{1faff}' +
  '\u{1fc00}-\u{1fffd}';

/** Unicode property Script=Arabic. */
const arabic =
  '\u0600-\u0604\u0606-\u060b\u060d-\u061a\u061c-\u061e\u0620-\u063f\u0641-\u064a\u0656-\u066f' +
  '\u0671-\u06dc\u06de-\u06ff\u0750-\u077f\u0870-\u0891\u0897-\u08e1\u08e3-\u08ff\ufb50-\ufd3d' +
  '\ufd40-\ufdcf\ufdf0-\ufdff\ufe70-\ufe74\ufe76-\ufefc\u{10e60}-\u{10e7e}\u{10ec2}-\u{10ec7}' +
  '\u{10ed0}-\u{10ed8}\u{10efa}-\u{10eff}\u{1ee00}-\u{1eeff}';

const rightToLeft = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff]/;
/** Letters only: a text in «quotes» runs like what they hold. */
const firstStrongLetter =
  /[A-Za-z\u00aa\u00b5\u00ba\u00c0-\u00d6\u00d8-\u00f6\u00f8-\u02b8\u0370-\u058f]|([\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff])/;
const arabicBlock = /[\u0600-\u06ff]/;
const arabicScript = new RegExp(`[${arabic}]`, 'u');

/** U+FE0E asks for the plain letter form, as of a card suit. Unseen letters name the country of a black flag. */
const onePicture = `[${pictographic}](?!\ufe0e)[\ufe0f\u{1f3fb}-\u{1f3ff}]?[\u{e0020}-\u{e007f}]*`;
const emojiRun = new RegExp(`(${onePicture}(?:\u200d${onePicture})*|[\u{1f1e6}-\u{1f1ff}]{2})`, 'u');
/** A cheap first look that lets nearly every text skip the long pattern. */
const mayHoldEmoji = /[\u00a9\u00ae\u203c-\u3299\ud83c-\ud83f]/;

const isolated = /[\u2066-\u2068][^\u2066-\u2069]*\u2069/g;

/** A text without the values that `sentence` has set apart. */
export function withoutValues(text: string): string {
  const rest = text.replace(isolated, '');
  return rest === text ? text : withoutValues(rest);
}
/** Whether a text holds a right-to-left letter, values aside. */
export const holdsRightToLeft = (text: string): boolean =>
  rightToLeft.test(text) && rightToLeft.test(withoutValues(text));
/** The direction of every text, in its field and wherever it is drawn: that of its first letter, whatever follows. */
export function startsRightToLeft(text: string): boolean {
  if (!rightToLeft.test(text)) return false;
  const first = firstStrongLetter.exec(withoutValues(text)) ?? firstStrongLetter.exec(text);
  return first?.[1] !== undefined;
}

/** The "@" or "#" before a name, and the first letter of that name. In a link they belong to the address. */
const namedBySign = /(^|[^\w/=?&%.#@-])([@#])(?=([\w\u0590-\u08ff]))/g;
/** It begins with 0 or "+", in the digits of either script. */
const phoneNumber = /(^|[^\w/=?&%.#@+\u0660-\u0669-])([+0\u0660][\d\u0660-\u0669 -]{6,}[\d\u0660-\u0669])/g;
/**
 * Among words of the other direction an "@" or "#" would stand behind its name, and the groups of a phone number would
 * trade places: marks keep them as they were written.
 */
export const inWrittenOrder = (text: string): string =>
  /[@#+0\u0660]/.test(text) && holdsRightToLeft(text)
    ? text
        .replace(
          namedBySign,
          (_, before, sign, letter) => `${before}${rightToLeft.test(letter) ? '\u200f' : '\u200e'}${sign}`,
        )
        .replace(
          phoneNumber,
          (_, before, number) => `${before}\u200e${number.replace(/[ -]/g, '\u200e$&\u200e')}`,
        )
    : text;

export const hasArabicBlock = (text: string) => arabicBlock.test(text);
export const hasArabicScript = (text: string) => arabicScript.test(text);

/** Plain text at even places and emoji runs at odd ones; null when the text holds no emoji. */
export function splitEmoji(text: string): string[] | null {
  if (!mayHoldEmoji.test(text)) return null;
  const pieces = text.split(emojiRun);
  return pieces.length > 1 ? pieces : null;
}
