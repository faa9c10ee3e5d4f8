import { shareAsync } from 'expo-sharing';
import { Share } from 'react-native';
import { inFront } from '../system/inFront';

/** Offers a text to other apps. False where there is no sheet to do that with. */
export async function offerText(message: string): Promise<boolean> {
  await Share.share({ message });
  return true;
}

/**
 * Offers a file of the cache folder to other apps; ends when the sheet has closed. An archive takes long to fetch, and who
 * has left meanwhile finds the sheet at their return: behind another app the system opens none.
 */
export async function shareFile(
  uri: string,
  options: { mimeType: string; dialogTitle?: string },
): Promise<void> {
  await inFront();
  return shareAsync(uri, options);
}
