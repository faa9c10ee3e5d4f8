import { Asset } from 'expo-asset';
import type { FontSource } from 'expo-font';

export type { FontSource } from 'expo-font';

/** Longer than this no text waits for its font. */
const PATIENCE_MS = 1500;
const FIRST_PAUSE_MS = 5000;

/** A family in several files. The browser asks the last one first, and fetches another for what that one lacks. */
export type FontParts = readonly { file: FontSource; unicodeRange?: string }[];

const rulesOf = new Map<string, string[]>();

function nameFaces(families: string[]): void {
  // A style element of their own: adding to an earlier one would make the browser fetch its faces again.
  const sheet = document.createElement('style');
  sheet.append(...families.flatMap((family) => rulesOf.get(family) ?? []));
  document.head.append(sheet);
}

/** Only names the files: the browser fetches a face when a text first asks for it. */
export async function loadFonts(files: Record<string, FontSource | FontParts>): Promise<void> {
  for (const [family, source] of Object.entries(files)) {
    const parts: FontParts = Array.isArray(source) ? source : [{ file: source }];
    const rules = parts.map(({ file, unicodeRange = 'U+0-10FFFF' }) => {
      const { uri } = Asset.fromModule(file as number);
      // A face has its weight in it: asked for a bold one, the browser would thicken it once more.
      return `@font-face { font-family: "${family}"; src: url("${uri}"); unicode-range: ${unicodeRange}; font-weight: 1 1000; font-display: block }`;
    });
    rulesOf.set(family, rules);
  }
  nameFaces(Object.keys(files));
}

let pause = FIRST_PAUSE_MS;

// A browser never asks again for a face that did not come, unless it is named anew. An update may have taken it away for good.
document.fonts.addEventListener('loadingerror', ({ fontfaces }) => {
  const missing = new Set(fontfaces.map(({ family }) => family.replaceAll('"', '')));
  setTimeout(nameFaces, pause, [...missing]);
  pause *= 2;
});

export const canDraw = (_text: string, _family: string): boolean => true;

/** Has faces fetched ahead, so that the first texts take up their true room. */
export async function fetchFonts(families: readonly string[]): Promise<void> {
  const fetched = Promise.all(families.map((family) => document.fonts.load(`16px "${family}"`)));
  await Promise.race([fetched, new Promise((resolve) => setTimeout(resolve, PATIENCE_MS))]).catch(() => {});
}
