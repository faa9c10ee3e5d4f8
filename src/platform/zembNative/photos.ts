import { SaveFormat } from 'expo-image-manipulator';
import type { Size } from '../geometryTypes';
import { photoSize } from '../imaging/geometry';
import { isMovingWebp } from '../imaging/moving';
import { reencode } from '../imaging/reencode';
import { files } from '../storage/files';

/** Re-encodes a photo as WebP, no larger than a screen can use, or than is asked for; nothing when it moves. */
export async function compressPhoto(uri: string, mostPixels?: number): Promise<string | null> {
  if (uri.endsWith('.webp') && isMovingWebp(await files.readBytes(uri))) return null;
  const sizeOf = (photo: Size) => photoSize(photo, mostPixels);
  return reencode(uri, { format: SaveFormat.WEBP, quality: 0.85, sizeOf });
}
