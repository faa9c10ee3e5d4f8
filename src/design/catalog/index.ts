// The texts that the app looks up by their English: `<Text translate>`, labels of `Action`, `translated`.
//
// To add texts: write them in the file of your area, one line each:
//   ['Save changes', 'حفظ التغييرات', 'settings/ProfileSettings'],
// A new area is a file `catalog/<area>.ts` that exports its list, imported and named in AREAS below.
// The English must equal the literal on screen, blanks and punctuation included. A text that another area
// has already may be left out, or repeated with the same Arabic.
import { type CopyEntry, entriesOf } from './entries';
import { shared } from './shared';

export { copyKeyArabic, keyFor } from './copyKey';
export type { CopyEntry, CopyLine } from './entries';

export const AREAS = { shared };

const byEnglish = entriesOf(Object.values(AREAS));

export const COPY_CATALOG: readonly CopyEntry[] = [...byEnglish.values()];

export const catalogEntry = (english: string): CopyEntry | undefined => byEnglish.get(english);

let keys: Set<string> | undefined;

/** Whether a publication may carry an override under this key: that of an entry or of its Arabic. */
export function isCatalogKey(key: string): boolean {
  keys ??= new Set(COPY_CATALOG.map((entry) => entry.key));
  return keys.has(key.endsWith('.ar') ? key.slice(0, -3) : key);
}
