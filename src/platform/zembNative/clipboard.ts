import * as Clipboard from 'expo-clipboard';
import { getItem, setItem } from '../storage/secureStore';

const KEY = 'zemb.native.clipboard';

/** The copied text, once: a text that was handed out is not given again. */
export async function takeNewClipboardText(): Promise<string | null> {
  const text = await Clipboard.getStringAsync();
  if (!text || text.length > 2000 || text === (await getItem(KEY))) return null;
  await setItem(KEY, text);
  return text;
}
