// The texts that the app looks up by their English: `<Text translate>`, labels of `Action`, `translated`.
//
// To add texts, write them in the file of your area, one line each with the views that show them:
//   ['Save changes', 'حفظ التغييرات', 'settings/ProfileSettings'],
// A new area is a file beside this one, and one line in `areas.ts`.
// The English must equal the literal on screen, blanks and punctuation included. A text that another area
// has already may be left out, or repeated with the same Arabic.
//
// Texts that stand in the code with their Arabic, `copy('Yes', 'إيه')`, are gathered by `npm run texts`.
//
// The app never imports this module outright: it would bring every text into the first download.
import * as areas from './areas';
import { textHash } from './copyKey';
import { type CopyEntry, entriesOf } from './entries';
import { pairs } from './pairs.generated';

export { copyKeyArabic, keyFor } from './copyKey';
export type { CopyEntry, CopyLine } from './entries';

const byEnglish = entriesOf([...Object.values(areas), pairs]);

export const COPY_CATALOG: readonly CopyEntry[] = [...byEnglish.values()];

export const catalogEntry = (english: string): CopyEntry | undefined => byEnglish.get(english);

let byHash: Map<number, CopyEntry> | undefined;

/**
 * Whether a publication may carry an override under this key: that of an entry or of its Arabic. The key's own
 * hash finds the entry, so that not every key of the catalogue has to be made.
 */
export function isCatalogKey(key: string): boolean {
  byHash ??= new Map(COPY_CATALOG.map((entry) => [textHash(entry.en), entry]));
  const english = key.endsWith('.ar') ? key.slice(0, -3) : key;
  return byHash.get(Number.parseInt(english.slice(-8), 16))?.key === english;
}
