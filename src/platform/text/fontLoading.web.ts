import { Asset } from 'expo-asset';
import type { FontSource } from 'expo-font';

export type { FontSource } from 'expo-font';

/** Longer than this no text waits for its font. */
const PATIENCE_MS = 1500;
const FIRST_PAUSE_MS = 5000;
/** Browsers take a pause of weeks for none at all. */
const LONGEST_PAUSE_MS = 60 * 60_000;

/** A family in several files. The browser asks the last one first, and fetches another for what that one lacks. */
export type FontParts = readonly {
  file: FontSource;
  unicodeRange?: string;
  /** A letter typed into a field may be the first to ask for it. A browser that waited would hide the whole text there. */
  typed?: true;
}[];

interface Family {
  rules: string[];
  typed: boolean;
  /** How often it did not come. */
  failures: number;
}
const families = new Map<string, Family>();

function nameFaces(names: string[]): void {
  // A style element of their own: adding to an earlier one would make the browser fetch its faces again.
  const sheet = document.createElement('style');
  for (const name of names) {
    const { rules, typed, failures } = families.get(name)!;
    // Texts that are read in another font by now must not vanish until this one has come.
    const display = typed || failures > 0 ? 'swap' : 'block';
    sheet.append(...rules.map((rule) => `@font-face { ${rule}; font-display: ${display} }`));
    // In a sheet that says the same as an earlier one, the browser would know the faces that failed.
    sheet.append(`/* ${failures} */`);
  }
  document.head.append(sheet);
}

/** Only names the files: the browser fetches a face when a text first asks for it. */
export async function loadFonts(files: Record<string, FontSource | FontParts>): Promise<void> {
  for (const [family, source] of Object.entries(files)) {
    const parts: FontParts = Array.isArray(source) ? source : [{ file: source }];
    const rules = parts.map(({ file, unicodeRange = 'U+0-10FFFF' }) => {
      const { uri } = Asset.fromModule(file as number);
      // A face has its weight in it: asked for a bold one, the browser would thicken it once more.
      return `font-family: "${family}"; src: url("${uri}"); unicode-range: ${unicodeRange}; font-weight: 1 1000`;
    });
    families.set(family, { rules, typed: parts.some(({ typed }) => typed), failures: 0 });
  }
  nameFaces(Object.keys(files));
}

// A browser never asks again for a face that did not come, unless it is named anew. An update may have taken it away for good.
document.fonts.addEventListener('loadingerror', ({ fontfaces }) => {
  for (const name of new Set(fontfaces.map(({ family }) => family.replaceAll('"', '')))) {
    const family = families.get(name);
    if (!family) continue;
    setTimeout(nameFaces, Math.min(FIRST_PAUSE_MS * 2 ** family.failures, LONGEST_PAUSE_MS), [name]);
    family.failures += 1;
  }
});

export const canDraw = (_text: string, _family: string): boolean => true;

/** Has faces fetched ahead, so that the first texts take up their true room. */
export async function fetchFonts(families: readonly string[]): Promise<void> {
  const fetched = Promise.all(families.map((family) => document.fonts.load(`16px "${family}"`)));
  await Promise.race([fetched, new Promise((resolve) => setTimeout(resolve, PATIENCE_MS))]).catch(() => {});
}
