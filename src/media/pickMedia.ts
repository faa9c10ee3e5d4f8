import { alert } from '@/design/controls/alert';
import { inReadersLanguage } from '@/design/readersLanguage';
import { counted } from '@/design/sentence';
import { askForCamera, made, openCamera, openLibrary } from '@/platform/media/library';
import type { PhotoFile, PhotoOptions, PickedMedia, PickOptions } from '@/platform/media/libraryTypes';

export type { PickedMedia, PickOptions };

/** The server takes no larger file. A video needs no such limit here: its length is checked, and it is compressed. */
const LARGEST_PHOTO = 20_000_000;

function checkSize({ size = 0, asChosen }: PhotoFile): void {
  // Most grow smaller when they are made ready.
  if (asChosen || size <= LARGEST_PHOTO) return;
  throw new Error('This photo is too large. Photos can be up to 20 MB.');
}

async function picked(open: () => Promise<PickedMedia[]>): Promise<PickedMedia[]> {
  const media = await open();
  for (const each of media) if (each.type === 'image') checkSize(each);
  return media;
}

/** Tells that only so many of the photos were taken. */
export const tellRoom = (count: number) =>
  alert(
    inReadersLanguage([
      'There is only room for {count} photos. The others were left out.',
      counted(
        count,
        'ما فيه مكان إلا لصورة وحدة، والباقي ما انضاف.',
        'ما فيه مكان إلا لصورتين، والباقي ما انضاف.',
        'ما فيه مكان إلا لـ{count} صور، والباقي ما انضاف.',
        'ما فيه مكان إلا لـ{count} صورة، والباقي ما انضاف.',
      ),
      { count },
    ]),
  );

/**
 * Photos or videos of the device's library, in the order chosen; none when the person backs out. One file that
 * cannot be used fails the whole pick, with a sentence to show. Whoever chose more than the limit is told.
 */
export const pickMedia = ({ limit = 1, ...options }: PickOptions = {}) =>
  picked(() => openLibrary({ limit, ...options, onTooMany: () => tellRoom(limit) }));

/** One photo of the system's camera, in the same way. */
export const takePhoto = (options: PickOptions) =>
  picked(async () => {
    if (!(await askForCamera())) throw new Error('Camera access is needed to take a photo.');
    return openCamera(options);
  });

/** Makes a photo ready that was picked `asChosen`. */
export async function madeReady(photo: PhotoFile, options: PhotoOptions): Promise<PhotoFile> {
  const ready = await made(photo, options);
  checkSize(ready);
  return ready;
}
