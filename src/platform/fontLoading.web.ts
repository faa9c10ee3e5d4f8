import { Asset } from 'expo-asset';
import type { FontSource } from 'expo-font';

/** Names the files to the browser, which fetches a face only when a text is drawn with it. */
export async function loadFonts(files: Record<string, FontSource>): Promise<void> {
  const style = document.createElement('style');
  style.textContent = Object.entries(files)
    .map(([family, file]) => {
      const address = Asset.fromModule(file as number).uri;
      return `@font-face { font-family: '${family}'; src: url('${address}'); font-display: block; }`;
    })
    .join('\n');
  document.head.append(style);
}
