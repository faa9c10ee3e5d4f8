import { senses } from './senses';

/** Reading the real clipboard would ask for a permission at every focus. */
export async function takeNewClipboardText(): Promise<string | null> {
  const text = senses().clipboardText ?? null;
  senses().clipboardText = undefined;
  return text;
}
