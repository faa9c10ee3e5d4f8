/*
 * Draws a photo with its framing and one effect into a JPEG scratch file. A final edit decodes the
 * picture for that one call, while the previews of a uri share one small bitmap, held in
 * `previewed` together with the files drawn from it. Both stay until `dropPreviews` is called for
 * the same uri.
 */
import type { Size } from '../geometryTypes';
import { colorMatrix } from '../imaging/colorMatrix';
import { fitted, photoSize } from '../imaging/geometry';
import { decodePicture } from '../imaging/imaging';
import type { Bitmap, Drawing } from '../imaging/imagingTypes';
import { renderJpeg, withBitmap } from '../imaging/render';
import { dropScratchFile, scratchFile } from '../storage/scratch';
import { framing, type PhotoEditSpec } from './photoFraming';

export interface PhotoEffect {
  id: string;
  name: string;
}

const EFFECTS: (PhotoEffect & Pick<Drawing, 'colors' | 'sharpening'>)[] = [
  { id: 'none', name: 'No effect' },
  { id: 'vivid', name: 'Vivid', colors: colorMatrix({ saturation: 1.4, contrast: 1.08 }) },
  { id: 'warm', name: 'Warm', colors: colorMatrix({ saturation: 1.05, gains: [1.1, 1.01, 0.86] }) },
  { id: 'cool', name: 'Cool', colors: colorMatrix({ gains: [0.9, 1, 1.1] }) },
  { id: 'fade', name: 'Fade', colors: colorMatrix({ saturation: 0.7, contrast: 0.82, lift: 0.04 }) },
  { id: 'crisp', name: 'Crisp', colors: colorMatrix({ contrast: 1.12 }), sharpening: 0.35 },
  { id: 'sepia', name: 'Sepia', colors: colorMatrix({ saturation: 0, gains: [1.16, 1, 0.76] }) },
  { id: 'mono', name: 'Mono', colors: colorMatrix({ saturation: 0 }) },
];

interface Output {
  sizeOf(piece: Size): Size;
  quality: number;
}

const FINAL: Output = { sizeOf: photoSize, quality: 92 };
const PREVIEW: Output = { sizeOf: (piece) => fitted(piece, 800), quality: 85 };
const PREVIEW_SOURCE_SIDE = 1600;

export const photoEffects = (): readonly PhotoEffect[] => EFFECTS;

async function render(photo: Bitmap, spec: PhotoEditSpec, { sizeOf, quality }: Output): Promise<string> {
  // An effect id that is not in the list gives neither colors nor sharpening, just as 'none' does.
  const { colors, sharpening } = EFFECTS.find(({ id }) => id === spec.effect) ?? {};
  const bytes = await renderJpeg(photo, { ...framing(photo, spec, sizeOf), colors, sharpening }, quality);
  return scratchFile(bytes, 'image/jpeg');
}

/** Decoding twelve megapixels takes longer than all the rest: previews are drawn from a small copy, made once. */
const previewed = new Map<string, { source: Promise<Bitmap>; files: Promise<string>[] }>();

function preview(uri: string, spec: PhotoEditSpec): Promise<string> {
  const shrink = (photo: Bitmap) => photo.draw(fitted(photo, PREVIEW_SOURCE_SIDE));
  // Holds the promise, not the finished bitmap: previews asked for in quick succession wait for
  // the same decoding instead of each starting their own.
  const held = previewed.get(uri) ?? {
    source: decodePicture(uri).then((photo) => withBitmap(photo, shrink)),
    files: [],
  };
  previewed.set(uri, held);
  const file = held.source.then((source) => render(source, spec, PREVIEW));
  held.files.push(file);
  return file;
}

/** The edited photo as a JPEG file. Previews are small, and last until `dropPreviews`. */
export async function editPhoto(uri: string, spec: PhotoEditSpec, isPreview: boolean): Promise<string> {
  if (isPreview) return preview(uri, spec);
  return withBitmap(await decodePicture(uri), (photo) => render(photo, spec, FINAL));
}

export async function dropPreviews(uri: string): Promise<void> {
  const held = previewed.get(uri);
  if (!held) return;
  // Forgotten before the first wait, so that a preview asked for meanwhile starts a new entry and
  // does not draw from a bitmap about to be released.
  previewed.delete(uri);
  // Drawings still under way are waited for, since they need the source and their files are yet to
  // come. One that failed left no file name to drop.
  for (const file of await Promise.allSettled(held.files)) {
    if (file.status === 'fulfilled') dropScratchFile(file.value);
  }
  // Released last, after every drawing from it has settled. A source that failed to decode has
  // nothing to release.
  (await held.source.catch(() => null))?.release();
}
