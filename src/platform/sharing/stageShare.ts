import { clearSharedPayloads, getSharedPayloads, type SharePayload } from 'expo-sharing';
import { NativeModules } from 'react-native';
import { files } from '../storage/files';
import { randomUuid } from '../system/random';
import { expectShare, SHARES_FOLDER } from './incomingShares';

/** The link under which the system hands a share to the app. */
export const isShareLink = (link: string): boolean => /^\w+:\/\/expo-sharing\b/.test(link);

/** One more than any post holds, so that its composer tells of those that are left out. */
const MOST = 11;

/** The other app lends its files only for a while, so they are copied at once. To make them ready takes seconds for each. */
function stage({ value, mimeType }: SharePayload, name: string): Promise<void> {
  const [, kind = 'jpeg'] = /^image\/(\w+)/.exec(mimeType ?? '') ?? [];
  return files.copy(value, `${name}.${kind.replace('jpeg', 'jpg')}`);
}

/** Of a picture whose file has no ending to its name, an app's own provider says only that it is bytes. */
const isImage = ({ shareType, mimeType }: SharePayload) =>
  shareType === 'image' || mimeType === 'application/octet-stream';

async function stageImages(images: SharePayload[], folder: string): Promise<void> {
  // An address of the "file" kind could name this app's own private files: only lent content is taken.
  const lent = images.filter(({ value }) => value.startsWith('content://')).slice(0, MOST);
  for (const [index, image] of lent.entries()) {
    // One image that cannot be read does not cost the others.
    await stage(image, `${folder}shared-${String(index).padStart(3, '0')}`).catch(() => {});
  }
}

/** Takes what another app has just shared with the phone, as the parameters of the share route. */
export async function stageShare(): Promise<Record<string, string>> {
  const shared = getSharedPayloads();
  const params: Record<string, string> = {};
  for (const { shareType, value } of shared) {
    // Android also takes "www.zemb.example" for an address, which opens nothing and counts as words here.
    if (shareType === 'url' && /^https?:/i.test(value)) params.url = value;
    else if (shareType === 'text' || shareType === 'url') params.text = value;
  }
  const images = shared.filter(isImage);
  if (images.length > 0) {
    params.handle = randomUuid();
    // The screen that the share leads to waits for them, and not the start of the app.
    expectShare(params.handle, stageImages(images, `${SHARES_FOLDER}${params.handle}/`));
    // The library leaves out the words that came along.
    const text = await NativeModules.ZembDevice.sharedText();
    if (text) params.text = text;
  }
  clearSharedPayloads();
  return params;
}
