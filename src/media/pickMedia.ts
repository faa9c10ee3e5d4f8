import { inReadersLanguage } from '@/design/readersLanguage';
import { askForCamera, openCamera, openLibrary } from '@/platform/media/library';
import type { PickedMedia, PickOptions } from '@/platform/media/libraryTypes';

export type { PickedMedia, PickOptions };

/** What the server takes. A video needs no such limit here: its length is checked, and it is compressed. */
const LARGEST_PHOTO = 20 * 1024 * 1024;

async function checked(picking: Promise<PickedMedia[]>): Promise<PickedMedia[]> {
  try {
    const picked = await picking;
    if (picked.some(({ type, size = 0 }) => type === 'image' && size > LARGEST_PHOTO)) {
      throw new Error('This photo is too large. Photos can be up to 20 MB.');
    }
    return picked;
  } catch (failure) {
    throw failure instanceof Error ? new Error(inReadersLanguage(failure.message)) : failure;
  }
}

/**
 * Photos or videos of the device's library, in the order chosen; none when the person backs out. One file that
 * cannot be used fails the whole pick, with a sentence to show.
 */
export const pickMedia = (options: PickOptions = {}): Promise<PickedMedia[]> => checked(openLibrary(options));

/** One photo of the system's camera, in the same way. */
export function takePhoto(quality: number): Promise<PickedMedia[]> {
  return checked(
    askForCamera().then((allowed) => {
      if (!allowed) throw new Error('Camera access is needed to take a photo.');
      return openCamera(quality);
    }),
  );
}
