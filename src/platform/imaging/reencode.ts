import { ImageManipulator, type SaveFormat } from 'expo-image-manipulator';

interface Reencoding {
  format: SaveFormat;
  /** From 0 to 1. */
  quality: number;
  /** A photo with a longer side is made smaller, when given. */
  longestSide?: number;
}

/** Writes a photo anew, upright and without what the camera noted about it. A full one takes 50 MB while it is open. */
export async function reencode(uri: string, { format, quality, longestSide }: Reencoding): Promise<string> {
  const photo = await ImageManipulator.manipulate(uri).renderAsync();
  const { width, height } = photo;
  let sized = photo;
  try {
    if (longestSide && Math.max(width, height) > longestSide) {
      const size = width >= height ? { width: longestSide } : { height: longestSide };
      sized = await ImageManipulator.manipulate(photo).resize(size).renderAsync();
    }
    return (await sized.saveAsync({ format, compress: quality })).uri;
  } finally {
    for (const each of new Set([photo, sized])) each.release();
  }
}
