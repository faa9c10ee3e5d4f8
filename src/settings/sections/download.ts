import { sameAccount } from '@/core/account';
import { CLIENT_ID } from '@/core/api';
import { ORIGIN } from '@/core/mediaUrls';
import { english } from '@/design/sentence';
import { saveAnswer } from '@/platform/network/saveAnswer';
import { shareFile } from '@/platform/sharing/shareSheet';
import { files } from '@/platform/storage/files';

/** Fetches an archive, for as long as that takes, and hands it to the share sheet. */
export async function download(path: string, fileName: string): Promise<void> {
  const isSameAccount = sameAccount();
  const uri = files.cache + fileName;
  try {
    const status = await saveAnswer(ORIGIN + path, { 'X-Zemb-Client': CLIENT_ID }, uri);
    if (status !== 200) throw new Error(english('Download failed ({status}).', { status }));
  } catch (failure) {
    files.remove(uri);
    throw failure;
  }
  // Its owner signed out meanwhile.
  if (!isSameAccount()) return files.remove(uri);
  await shareFile(uri, { mimeType: 'application/zip' });
}
