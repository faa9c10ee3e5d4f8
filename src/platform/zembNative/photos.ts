import { SaveFormat } from 'expo-image-manipulator';
import { photoSize } from '../imaging/geometry';
import { reencode } from '../imaging/reencode';

/** Re-encodes a photo as WebP, no larger than a screen can use, or than is asked for. */
export const compressPhoto = (uri: string, mostPixels?: number): Promise<string | null> =>
  reencode(uri, { format: SaveFormat.WEBP, quality: 0.85, sizeOf: (photo) => photoSize(photo, mostPixels) });
