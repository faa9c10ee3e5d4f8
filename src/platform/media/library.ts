import { SaveFormat } from 'expo-image-manipulator';
import {
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker';
import { reencode } from '../imaging/reencode';
import { dropScratchFile } from '../storage/scratch';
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

/** What a compression would spoil: a GIF would stand still, and a PNG gets no smaller. */
const LEFT_AS_IT_IS = ['image/gif', 'image/png'];
/** Read by every later step; a phone's own HEIC is not. */
const READ_EVERYWHERE = [...LEFT_AS_IT_IS, 'image/jpeg', 'image/webp'];
const BEST = 0.95;

async function compressed(media: PickedMedia, quality: number): Promise<PickedMedia> {
  const kept = quality < 1 ? LEFT_AS_IT_IS : READ_EVERYWHERE;
  if (media.type === 'video' || kept.includes(media.mimeType ?? '')) return media;
  const uri = await reencode(media.uri, { format: SaveFormat.JPEG, quality: Math.min(quality, BEST) });
  dropScratchFile(media.uri);
  const fileName = media.fileName?.replace(/(\.\w+)?$/, '.jpg');
  return { ...media, uri, fileName, mimeType: 'image/jpeg', size: undefined };
}

/** What was chosen in the system's library, in the order of choosing; nothing when it was left. */
export async function openLibrary(options: PickOptions): Promise<PickedMedia[]> {
  const { limit = 1, quality = 1, videos = false, square = false } = options;
  const result = await launchImageLibraryAsync({
    mediaTypes: videos ? ['images', 'videos'] : ['images'],
    allowsMultipleSelection: limit > 1,
    selectionLimit: limit,
    orderedSelection: true,
    quality: 1,
    ...(square && { allowsEditing: true, aspect: [1, 1] }),
  });
  const media: PickedMedia[] = [];
  // One after the other: ten open photos would fill the memory.
  for (const each of picked(result)) media.push(await compressed(each, quality));
  return media;
}

export async function askForCamera(): Promise<boolean> {
  return (await requestCameraPermissionsAsync()).granted;
}

/** One photo of the system's camera, or none. */
export async function openCamera(quality: number): Promise<PickedMedia[]> {
  return picked(await launchCameraAsync({ mediaTypes: ['images'], quality }));
}
