import { clearSharedPayloads, getSharedPayloads, type SharePayload } from 'expo-sharing';
import { files } from '../storage/files';
import { randomUuid } from '../system/random';
import { SHARES_FOLDER } from './incomingShares';

/** The link under which the system hands a share to the app. */
export const isShareLink = (link: string): boolean => /^\w+:\/\/expo-sharing\b/.test(link);

/** The other app lends its files only for a while, so they are copied at once. */
async function stageImages(images: SharePayload[]): Promise<string> {
  const handle = randomUuid();
  const folder = `${SHARES_FOLDER}${handle}/`;
  // An address of the "file" kind could name this app's own private files: only lent content is taken.
  const lent = images.filter(({ value }) => value.startsWith('content://'));
  const copies = lent.map(async ({ value, mimeType }, index) => {
    const ending = /^image\/(png|gif|webp|heic)$/.exec(mimeType ?? '')?.[1] ?? 'jpg';
    await files.copy(value, `${folder}shared-${String(index).padStart(3, '0')}.${ending}`);
  });
  // One image that cannot be read does not cost the others.
  await Promise.allSettled(copies);
  return handle;
}

/** Takes what another app has just shared with the phone, as the parameters of the share route. */
export async function stageShare(): Promise<Record<string, string>> {
  const shared = getSharedPayloads();
  const params: Record<string, string> = {};
  for (const { shareType, value } of shared) {
    if (shareType === 'text' || shareType === 'url') params[shareType] = value;
  }
  const images = shared.filter(({ shareType }) => shareType === 'image');
  if (images.length > 0) params.handle = await stageImages(images);
  clearSharedPayloads();
  return params;
}
