import { Asset } from 'expo-asset';
import type { FontSource } from 'expo-font';

export type { FontSource } from 'expo-font';

/** Longer than this no text waits for its font. */
const PATIENCE_MS = 1500;

/** A family in several files. The browser asks the last one first, and fetches another for what that one lacks. */
export type FontParts = readonly { file: FontSource; unicodeRange?: string }[];

/** Only names the files: the browser fetches a face when a text first asks for it. */
export async function loadFonts(files: Record<string, FontSource | FontParts>): Promise<void> {
  const rules = Object.entries(files).flatMap(([family, source]) => {
    const parts: FontParts = Array.isArray(source) ? source : [{ file: source }];
    return parts.map(({ file, unicodeRange = 'U+0-10FFFF' }) => {
      const { uri } = Asset.fromModule(file as number);
      // A face has its weight in it: asked for a bold one, the browser would thicken it once more.
      return `@font-face { font-family: "${family}"; src: url("${uri}"); unicode-range: ${unicodeRange}; font-weight: 1 1000; font-display: block }`;
    });
  });
  // A style element of their own: adding to an earlier one would make the browser fetch its faces again.
  const sheet = document.createElement('style');
  sheet.append(...rules);
  document.head.append(sheet);
}

export const canDraw = (_text: string, _family: string): boolean => true;

/** Has faces fetched ahead, so that the first texts take up their true room. */
export async function fetchFonts(families: readonly string[]): Promise<void> {
  const fetched = Promise.all(families.map((family) => document.fonts.load(`16px "${family}"`)));
  await Promise.race([fetched, new Promise((resolve) => setTimeout(resolve, PATIENCE_MS))]).catch(() => {});
}
