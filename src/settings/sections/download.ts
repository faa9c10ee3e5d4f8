import { sameAccount } from '@/core/account';
import { CLIENT_ID } from '@/core/api';
import { ORIGIN } from '@/core/mediaUrls';
import { english } from '@/design/sentence';
import { send } from '@/platform/network/http';
import { shareFile } from '@/platform/sharing/shareSheet';
import { files } from '@/platform/storage/files';
import { writeBlob } from '@/platform/storage/writeBlob';

/** Fetches an archive, for as long as that takes, and hands it to the share sheet. */
export async function download(path: string, fileName: string): Promise<void> {
  const isSameAccount = sameAccount();
  const uri = files.cache + fileName;
  const answer = await send(ORIGIN + path, { headers: { 'X-Zemb-Client': CLIENT_ID } });
  if (!answer.ok) throw new Error(english('Download failed ({status}).', { status: answer.status }));
  await writeBlob(uri, await answer.blob());
  // Its owner signed out meanwhile.
  if (!isSameAccount()) return files.remove(uri);
  await shareFile(uri, { mimeType: 'application/zip' });
}
