import { storedBlob } from '../storage/files.web';

const LONGEST_SIDE = 2048;

/** Re-encodes a photo as WebP; nothing when this browser cannot read or write it. */
export async function compressPhoto(uri: string): Promise<string | null> {
  const file = await storedBlob(uri);
  try {
    const photo = await createImageBitmap(file);
    const scale = Math.min(1, LONGEST_SIDE / Math.max(photo.width, photo.height));
    const canvas = document.createElement('canvas');
    canvas.width = Math.round(photo.width * scale);
    canvas.height = Math.round(photo.height * scale);
    canvas.getContext('2d')!.drawImage(photo, 0, 0, canvas.width, canvas.height);
    photo.close();
    const blob = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/webp', 0.85));
    return blob?.type === 'image/webp' ? URL.createObjectURL(blob) : null;
  } catch {
    return null;
  }
}
