import * as Clipboard from 'expo-clipboard';
import { CryptoDigestAlgorithm, digestStringAsync } from 'expo-crypto';
import { NativeModules } from 'react-native';
import { getItem, setItem } from '../storage/secureStore';

const KEY = 'zemb.native.clipboard';

/** A copied text that holds a link, once: a text that was handed out is not given again. */
export async function takeNewClipboardText(): Promise<string | null> {
  if (!NativeModules.ZembDevice.mayHaveCopiedLink()) return null;
  const text = await Clipboard.getStringAsync();
  if (!text || text.length > 2000) return null;
  // People copy passwords too: only a hash is kept.
  const hash = await digestStringAsync(CryptoDigestAlgorithm.SHA256, text);
  if (hash === (await getItem(KEY))) return null;
  await setItem(KEY, hash);
  return text;
}
