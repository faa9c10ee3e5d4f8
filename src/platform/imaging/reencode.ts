import {
  ImageManipulator,
  type ImageManipulatorContext,
  type ImageRef,
  type SaveFormat,
} from 'expo-image-manipulator';
import { NativeModules } from 'react-native';
import type { Size } from '../geometryTypes';
import { isFull, NO_ROOM } from '../storage/noRoom';
import { dropScratchFile } from '../storage/scratch';

interface Reencoding {
  format: SaveFormat;
  /** From 0 to 1. */
  quality: number;
  /** The size to write, of the photo's own. */
  sizeOf?(photo: Size): Size;
}

/** The steps hold the photo as well, until the script's memory is cleared some time. */
const rendered = (steps: ImageManipulatorContext): Promise<ImageRef> =>
  steps.renderAsync().finally(() => steps.release());

/** Writes a photo anew, upright and without what the camera noted about it. A full one takes 50 MB while it is open. */
export async function reencode(uri: string, { format, quality, sizeOf }: Reencoding): Promise<string> {
  const smaller: string | null = await NativeModules.ZembDevice.shrink(uri);
  let photo: ImageRef;
  try {
    // Half a copy would free its room again, and then pass for the photo.
    if (smaller && (await isFull())) throw new Error(NO_ROOM);
    photo = await rendered(ImageManipulator.manipulate(smaller ?? uri));
  } finally {
    if (smaller) dropScratchFile(smaller);
  }
  const size = sizeOf?.(photo) ?? photo;
  let sized = photo;
  try {
    if (size.width < photo.width || size.height < photo.height) {
      sized = await rendered(ImageManipulator.manipulate(photo).resize(size));
    }
    const { uri } = await sized.saveAsync({ format, compress: quality });
    // The library takes a photo for written of which a full disk holds only the beginning.
    if (!(await isFull())) return uri;
    dropScratchFile(uri);
    throw new Error(NO_ROOM);
  } finally {
    for (const each of new Set([photo, sized])) each.release();
  }
}
