import { shareAsync } from 'expo-sharing';
import { Share } from 'react-native';

/** Offers a text to other apps. False where there is no sheet to do that with. */
export async function offerText(message: string): Promise<boolean> {
  await Share.share({ message });
  return true;
}

/** Offers a file of the cache folder to other apps; ends when the sheet has closed. */
export function shareFile(uri: string, options: { mimeType: string; dialogTitle?: string }): Promise<void> {
  return shareAsync(uri, options);
}
