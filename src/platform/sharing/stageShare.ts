import { SaveFormat } from 'expo-image-manipulator';
import { clearSharedPayloads, getSharedPayloads, type SharePayload } from 'expo-sharing';
import { NativeModules } from 'react-native';
import { reencode } from '../imaging/reencode';
import { files } from '../storage/files';
import { randomUuid } from '../system/random';
import { SHARES_FOLDER } from './incomingShares';

/** The link under which the system hands a share to the app. */
export const isShareLink = (link: string): boolean => /^\w+:\/\/expo-sharing\b/.test(link);

/** What every later step reads. Anything else, such as a phone's own HEIC, becomes a JPEG. */
const READ_EVERYWHERE = /^image\/(png|gif|webp|jpeg)$/;

/** The other app lends its files only for a while, so they are copied at once. */
async function stage({ value, mimeType }: SharePayload, name: string): Promise<void> {
  const ending = READ_EVERYWHERE.exec(mimeType ?? '')?.[1];
  if (ending) return files.copy(value, `${name}.${ending.replace('jpeg', 'jpg')}`);
  const lent = `${files.cache}${randomUuid()}`;
  await files.copy(value, lent);
  try {
    await files.move(await reencode(lent, { format: SaveFormat.JPEG, quality: 0.95 }), `${name}.jpg`);
  } finally {
    files.remove(lent);
  }
}

async function stageImages(images: SharePayload[]): Promise<string> {
  const handle = randomUuid();
  const folder = `${SHARES_FOLDER}${handle}/`;
  // An address of the "file" kind could name this app's own private files: only lent content is taken.
  const lent = images.filter(({ value }) => value.startsWith('content://'));
  for (const [index, image] of lent.entries()) {
    // One image that cannot be read does not cost the others.
    await stage(image, `${folder}shared-${String(index).padStart(3, '0')}`).catch(() => {});
  }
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
  if (images.length > 0) {
    params.handle = await stageImages(images);
    // The library leaves out the words that came along.
    const text = await NativeModules.ZembDevice.sharedText();
    if (text) params.text = text;
  }
  clearSharedPayloads();
  return params;
}
