import { accountGeneration } from '@/core/account';
import { CLIENT_ID } from '@/core/api';
import { mediaUrl, ORIGIN } from '@/core/mediaUrls';
import { createRecent } from '@/core/recent';
import { send } from '@/platform/network/http';
import { dataUrl } from '@/platform/storage/dataUrl';

export interface ProtectedPhotoData {
  /** The picture as a data URL. */
  data: string;
  /** The viewer's handle, for the watermark. */
  viewer: string | null;
}

/** Whether this client may hold full protected photos; others get previews only. */
export const fullPhotoAllowed: boolean = CLIENT_ID === 'android';

const PROTECTED = /\/api\/mobile\/posts\/([^/?#]+)\/photos\/\d+(?:[?#]|$)/;

/** The post that a protected photo belongs to; null for any other address. */
export function protectedPostId(address: string | null | undefined): string | null {
  const id = PROTECTED.exec(address ?? '')?.[1];
  try {
    return id ? decodeURIComponent(id) : null;
  } catch {
    return null;
  }
}

/** Each is a whole picture as text, up to megabytes. */
const KEPT_PHOTOS = 30;
const photos = createRecent<Promise<ProtectedPhotoData | null>>(KEPT_PHOTOS);
let photosOf = accountGeneration();

async function load(path: string): Promise<ProtectedPhotoData | null> {
  const url = mediaUrl(path);
  if (!url) return null;
  const headers = { Origin: ORIGIN, 'X-Zemb-Client': CLIENT_ID };
  const answer = await send(url, { cache: 'no-store', headers });
  if (!answer.ok) return null;
  return { data: await dataUrl(await answer.blob()), viewer: answer.headers.get('X-Zemb-Viewer') || null };
}

/** A protected photo or its preview. The last ones seen are kept in memory while the account stays signed in. */
export function loadProtectedPhoto(address: string, preview: boolean): Promise<ProtectedPhotoData | null> {
  if (photosOf !== accountGeneration()) {
    photosOf = accountGeneration();
    photos.clear();
  }
  const plain = (address.startsWith(ORIGIN) ? address.slice(ORIGIN.length) : address).replace(/[?#].*$/s, '');
  const path = preview || !fullPhotoAllowed ? `${plain}?variant=preview` : plain;
  const loading = photos.get(path) ?? load(path).catch(() => null);
  photos.set(path, loading);
  loading.then((photo) => {
    if (!photo && photos.get(path) === loading) photos.delete(path);
  });
  return loading;
}
