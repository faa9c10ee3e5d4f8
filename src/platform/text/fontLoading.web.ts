import { Asset } from 'expo-asset';
import type { FontSource } from 'expo-font';

export type { FontSource } from 'expo-font';

/** Longer than this no text waits for its font. */
const PATIENCE_MS = 1500;
const FIRST_PAUSE_MS = 5000;

/** A family in several files. The browser asks the last one first, and fetches another for what that one lacks. */
export type FontParts = readonly { file: FontSource; unicodeRange?: string }[];

const rulesOf = new Map<string, string[]>();

function nameFaces(families: string[], display: 'block' | 'swap'): void {
  // A style element of their own: adding to an earlier one would make the browser fetch its faces again.
  const sheet = document.createElement('style');
  const rules = families.flatMap((family) => rulesOf.get(family) ?? []);
  sheet.append(...rules.map((rule) => `@font-face { ${rule}; font-display: ${display} }`));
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
    rulesOf.set(family, rules);
  }
  nameFaces(Object.keys(files), 'block');
}

let pause = FIRST_PAUSE_MS;

// A browser never asks again for a face that did not come, unless it is named anew. An update may have taken it away for good.
document.fonts.addEventListener('loadingerror', ({ fontfaces }) => {
  const missing = new Set(fontfaces.map(({ family }) => family.replaceAll('"', '')));
  // Its texts are read in another font by now, and must not vanish until this one has come.
  setTimeout(nameFaces, pause, [...missing], 'swap');
  pause *= 2;
});

export const canDraw = (_text: string, _family: string): boolean => true;

/** Has faces fetched ahead, so that the first texts take up their true room. */
export async function fetchFonts(families: readonly string[]): Promise<void> {
  const fetched = Promise.all(families.map((family) => document.fonts.load(`16px "${family}"`)));
  await Promise.race([fetched, new Promise((resolve) => setTimeout(resolve, PATIENCE_MS))]).catch(() => {});
}
