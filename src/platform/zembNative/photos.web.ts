import { photoSize } from '../imaging/geometry';
import { isMovingWebp } from '../imaging/moving';
import { addressOf } from '../storage/blobs.web';
import { storedBlob } from '../storage/files.web';

/** Re-encodes a photo as WebP; nothing when it moves, or when this browser cannot read or write it. */
export async function compressPhoto(uri: string, mostPixels?: number): Promise<string | null> {
  const file = await storedBlob(uri);
  try {
    if (isMovingWebp(new Uint8Array(await file.slice(0, 32).arrayBuffer()))) return null;
    const photo = await createImageBitmap(file);
    const canvas = Object.assign(document.createElement('canvas'), photoSize(photo, mostPixels));
    canvas.getContext('2d')!.drawImage(photo, 0, 0, canvas.width, canvas.height);
    photo.close();
    const blob = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/webp', 0.85));
    return blob?.type === 'image/webp' ? addressOf(blob) : null;
  } catch {
    return null;
  }
}
