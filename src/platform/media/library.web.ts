import type { Size } from '../geometryTypes';
import { CHOSEN_PIXELS, PHOTO_PIXELS, photoSize } from '../imaging/geometry';
import { decodePicture } from '../imaging/imaging.web';
import type { Drawing } from '../imaging/imagingTypes';
import { renderJpeg, withBitmap } from '../imaging/render';
import { addressOf } from '../storage/blobs.web';
import { files } from '../storage/files.web';
import { dropScratchFile, scratchFile } from '../storage/scratch.web';
import {
  goesAsItIs,
  NO_PICTURE,
  NO_VIDEO,
  type PhotoFile,
  type PhotoOptions,
  type PickedMedia,
  type PickOptions,
} from './libraryTypes';

function chooseFiles(settings: { accept: string; multiple?: boolean; capture?: string }): Promise<File[]> {
  const input = Object.assign(document.createElement('input'), { type: 'file', hidden: true }, settings);
  if (settings.capture) input.setAttribute('capture', settings.capture);
  document.body.append(input);
  return new Promise((resolve) => {
    const answer = () => {
      input.remove();
      resolve([...(input.files ?? [])]);
    };
    input.addEventListener('change', answer);
    input.addEventListener('cancel', answer);
    input.click();
  });
}

async function videoLength(uri: string): Promise<number> {
  const video = document.createElement('video');
  const seconds = await new Promise<number>((resolve, reject) => {
    video.preload = 'metadata';
    video.onloadedmetadata = () => resolve(video.duration);
    video.onerror = () => reject(new Error(NO_VIDEO));
    video.src = uri;
  }).finally(() => video.removeAttribute('src'));
  // A browser's own recording is a stream, which does not name its length.
  return Number.isFinite(seconds) ? seconds * 1000 : (await import('./containers.web')).lengthOf(uri);
}

/** A photo is made small only as it goes out, as WebP. Safari writes none, and would send all that was chosen. */
const mostPixels = (): number =>
  document.createElement('canvas').toDataURL('image/webp').startsWith('data:image/webp')
    ? CHOSEN_PIXELS
    : PHOTO_PIXELS;

/** A browser has no cropping step: the square is the middle of the photo. */
function middleSquare({ width, height }: Size): Drawing {
  const side = Math.min(width, height);
  const crop = { x: (width - side) / 2, y: (height - side) / 2, width: side, height: side };
  return { ...photoSize(crop, mostPixels()), crop };
}

/** A chosen photo as it is wanted. What was chosen stays where it is. */
export async function made<Photo extends PhotoFile>(photo: Photo, { quality = 1, square }: PhotoOptions) {
  const { asChosen: _, ...asItIs } = photo;
  // A name says nothing of what a file holds, and one that was cut short decodes no more than a letter does.
  const decoded = await decodePicture(photo.uri).catch(() => {
    throw new Error(NO_PICTURE);
  });
  return withBitmap(decoded, async (picture) => {
    if (!square && goesAsItIs(photo, quality)) {
      // What was chosen may be deleted or changed before this goes out.
      const uri = await scratchFile(await files.readBytes(photo.uri), photo.mimeType!);
      return { ...asItIs, uri };
    }
    const drawing = square ? middleSquare(picture) : photoSize(picture, mostPixels());
    const bytes = await renderJpeg(picture, drawing, Math.min(95, quality * 100));
    return {
      ...asItIs,
      uri: await scratchFile(bytes, 'image/jpeg'),
      mimeType: 'image/jpeg',
      fileName: photo.fileName?.replace(/(\.\w+)?$/, '.jpg'),
      size: bytes.length,
    };
  });
}

async function readFile(file: File, options: PickOptions): Promise<PickedMedia> {
  const uri = addressOf(file);
  const chosen = { uri, mimeType: file.type || undefined, fileName: file.name, size: file.size };
  if (options.videos && file.type.startsWith('video/')) {
    return { ...chosen, type: 'video', durationMs: Math.round(await videoLength(uri)) };
  }
  const photo = { ...chosen, type: 'image', durationMs: 0 } as const;
  if (options.asChosen) return { ...photo, asChosen: true };
  const ready = await made(photo, options);
  if (ready.uri !== uri) dropScratchFile(uri);
  return ready;
}

async function readFiles(chosen: File[], options: PickOptions): Promise<PickedMedia[]> {
  const { limit = 1, onTooMany } = options;
  const read: PickedMedia[] = [];
  // One at a time: a decoded photo takes fifty megabytes.
  for (const file of chosen.slice(0, limit)) read.push(await readFile(file, options));
  // The browser's own dialog knows no limit.
  if (chosen.length > limit) onTooMany?.();
  return read;
}

export async function openLibrary(options: PickOptions): Promise<PickedMedia[]> {
  const accept = options.videos ? 'image/*,video/*' : 'image/*';
  return readFiles(await chooseFiles({ accept, multiple: (options.limit ?? 1) > 1 }), options);
}

/** The camera belongs to the browser, which asks by itself. */
export const askForCamera = async (): Promise<boolean> => true;

export async function openCamera(options: PickOptions): Promise<PickedMedia[]> {
  // Without a tap just before, the browser would neither open it nor say so.
  if (navigator.userActivation?.isActive === false) return [];
  return readFiles(await chooseFiles({ accept: 'image/*', capture: 'environment' }), options);
}
