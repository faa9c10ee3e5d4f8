import { SaveFormat } from 'expo-image-manipulator';
import {
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker';
import { CHOSEN_PIXELS, photoSize } from '../imaging/geometry';
import { reencode } from '../imaging/reencode';
import { files } from '../storage/files';
import { isFull, NO_ROOM } from '../storage/noRoom';
import { dropScratchFile } from '../storage/scratch';
import { onReturn } from '../system/appState';
import { apiLevel } from '../system/deviceInfo';
import { awaitingPhotos, PICKED_FILES } from './latePhotos';
import {
  goesAsItIs,
  NO_PICTURE,
  NO_STORAGE,
  NO_VIDEO,
  type PhotoFile,
  type PhotoOptions,
  type PickedMedia,
  type PickOptions,
} from './libraryTypes';

/** The picker names files in its failures, in English. What it says of other things is for the caller to tell. */
const unreadable = ({ message }: Error): string =>
  /video/.test(message) ? NO_VIDEO : /parse/.test(message) ? NO_PICTURE : '';

async function notPicked(cause: Error, earlier: string[]): Promise<never> {
  const message = (await isFull()) ? NO_ROOM : unreadable(cause);
  // It leaves its copies. One that there was no room for has filled the phone to the last byte.
  for (const uri of files.list(PICKED_FILES)) if (!earlier.includes(uri)) dropScratchFile(uri);
  throw new Error(message, { cause });
}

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

const BEST = 0.95;
/** Nobody misses a word about a shorter one. */
const QUICK_COPY = 1000;

/** A chosen photo as it is wanted. What was chosen stays where it is. */
export async function made<Photo extends PhotoFile>(photo: Photo, { quality = 1 }: PhotoOptions) {
  const { asChosen: _, ...asItIs } = photo;
  if (goesAsItIs(photo, quality)) return asItIs;
  const uri = await reencode(photo.uri, {
    format: SaveFormat.JPEG,
    quality: Math.min(quality, BEST),
    sizeOf: (own) => photoSize(own, CHOSEN_PIXELS),
  });
  const fileName = photo.fileName?.replace(/(\.\w+)?$/, '.jpg');
  return { ...asItIs, uri, fileName, mimeType: 'image/jpeg', size: undefined };
}

/** The files are copies for the app, which are dropped once something better stands for them. */
async function asWanted(chosen: PickedMedia[], options: PickOptions): Promise<PickedMedia[]> {
  const media: PickedMedia[] = [];
  for (const each of chosen) {
    if (each.type === 'video') media.push(each);
    else if (options.asChosen) media.push({ ...each, asChosen: true });
    else {
      // One after the other: ten open photos would fill the memory.
      const ready = await made(each, options);
      if (ready.uri !== each.uri) dropScratchFile(each.uri);
      media.push(ready);
    }
  }
  return media;
}

/** What was chosen in the system's library, in the order of choosing; nothing when it was left. */
export async function openLibrary(options: PickOptions): Promise<PickedMedia[]> {
  const { limit = 1, videos = false, square = false, place, onTooMany, onCopying } = options;
  // The library copies all that is chosen.
  if (await isFull()) throw new Error(NO_ROOM);
  const earlier = files.list(PICKED_FILES);
  const launch = () =>
    launchImageLibraryAsync({
      mediaTypes: videos ? ['images', 'videos'] : ['images'],
      allowsMultipleSelection: limit > 1,
      // Before Android 11 the system's picker knows no limit. The library leaves out what is over it, and tells nobody.
      selectionLimit: apiLevel < 30 ? limit + 1 : limit,
      orderedSelection: true,
      quality: 1,
      ...(square && { allowsEditing: true, aspect: [1, 1] }),
    }).catch((failure) => notPicked(failure, earlier));
  let copying: ReturnType<typeof setTimeout> | undefined;
  const stop = onReturn(() => {
    clearTimeout(copying);
    copying = setTimeout(() => onCopying?.(), QUICK_COPY);
  });
  const answer = await awaitingPhotos(place, launch).finally(() => {
    stop();
    clearTimeout(copying);
  });
  const chosen = picked(answer);
  for (const { uri } of chosen.splice(limit)) {
    dropScratchFile(uri);
    onTooMany?.();
  }
  return asWanted(chosen, options);
}

export async function askForCamera(): Promise<boolean> {
  return (await requestCameraPermissionsAsync()).granted;
}

/** One photo of the system's camera, or none. */
export async function openCamera(options: PickOptions): Promise<PickedMedia[]> {
  const launch = () =>
    launchCameraAsync({ mediaTypes: ['images'], quality: 1 }).catch((failure) => {
      // Before Android 10 the library asks for this as well.
      throw failure.code === 'ERR_USER_REJECTED_PERMISSIONS' ? new Error(NO_STORAGE) : failure;
    });
  return asWanted(picked(await awaitingPhotos(options.place, launch)), options);
}
