import type { RefObject } from 'react';
import type { View } from 'react-native';
import { captureCard } from '@/design/capture';
import { alert } from '@/design/controls/alert';
import { inReadersLanguage } from '@/design/readersLanguage';
import { copyText } from '@/platform/sharing/copyText';
import { offerText, shareFile } from '@/platform/sharing/shareSheet';
import { files } from '@/platform/storage/files';

/** Hands a text to the share sheet; where there is none, it is copied and the person is told so. */
export async function shareText(message: string): Promise<void> {
  if (await offerText(message)) return;
  await copyText(message);
  alert(inReadersLanguage('Copied, ready to paste'), message);
}

/**
 * Hands a picture of a card to the share sheet. It stays in the cache folder until the next one: the sheet is often over as
 * soon as an app is chosen, which reads the file only when its reader has found whom to send it to.
 */
export async function shareCard(
  card: RefObject<View | null>,
  fileName: string,
  dialogTitle?: string,
): Promise<void> {
  const uri = files.cache + fileName;
  await files.write(uri, await captureCard(card));
  await shareFile(uri, { mimeType: 'image/png', dialogTitle });
}
