import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';

const LONGEST_SIDE = 2048;

/** Re-encodes a photo as WebP, no larger than a screen can use. */
export async function compressPhoto(uri: string): Promise<string | null> {
  const photo = await ImageManipulator.manipulate(uri).renderAsync();
  const context = ImageManipulator.manipulate(photo);
  if (Math.max(photo.width, photo.height) > LONGEST_SIDE) {
    context.resize(photo.width >= photo.height ? { width: LONGEST_SIDE } : { height: LONGEST_SIDE });
  }
  const sized = await context.renderAsync();
  return (await sized.saveAsync({ format: SaveFormat.WEBP, compress: 0.85 })).uri;
}
