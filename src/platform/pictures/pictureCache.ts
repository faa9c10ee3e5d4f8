import { Image } from 'expo-image';

/** Lets go of every picture that was kept to be shown again. */
export async function clearPictureCaches(): Promise<void> {
  await Image.clearMemoryCache();
  await Image.clearDiskCache();
}
