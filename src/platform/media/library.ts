import {
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker';
import { NO_PICTURE, type PickedMedia, type PickOptions } from './libraryTypes';

function picked({ assets }: ImagePickerResult): PickedMedia[] {
  return (assets ?? []).map((asset) => {
    const type = asset.type === 'video' ? 'video' : 'image';
    // The system measures what it can decode.
    if (type === 'image' && !(asset.width > 0)) throw new Error(NO_PICTURE);
    return {
      uri: asset.uri,
      type,
      mimeType: asset.mimeType,
      fileName: asset.fileName ?? undefined,
      size: asset.fileSize,
      durationMs: asset.duration ?? 0,
    };
  });
}

/** What was chosen in the system's library, in the order of choosing; nothing when it was left. */
export async function openLibrary(options: PickOptions): Promise<PickedMedia[]> {
  const { limit = 1, quality = 1, videos = false, square = false } = options;
  const result = await launchImageLibraryAsync({
    mediaTypes: videos ? ['images', 'videos'] : ['images'],
    allowsMultipleSelection: limit > 1,
    selectionLimit: limit,
    orderedSelection: true,
    quality,
    ...(square && { allowsEditing: true, aspect: [1, 1] }),
  });
  return picked(result);
}

export async function askForCamera(): Promise<boolean> {
  return (await requestCameraPermissionsAsync()).granted;
}

/** One photo of the system's camera, or none. */
export async function openCamera(quality: number): Promise<PickedMedia[]> {
  return picked(await launchCameraAsync({ mediaTypes: ['images'], quality }));
}
