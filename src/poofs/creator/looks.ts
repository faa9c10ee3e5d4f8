/*
 * Turns a photo into coloured pictures for the screen, and the finished canvas into a JPEG small
 * enough to upload. Looks and thumbnails all start from the one copy that openPoofPhoto makes, so
 * changing the look does not decode the photo again. Bitmaps needed only on the way are held by
 * withBitmap; the opened copy alone passes to the caller.
 */
import type { Size } from '@/platform/geometryTypes';
import { type ColorLook, colorMatrix } from '@/platform/imaging/colorMatrix';
import { fitted } from '@/platform/imaging/geometry';
import { decodePicture } from '@/platform/imaging/imaging';
import type { Bitmap } from '@/platform/imaging/imagingTypes';
import { withBitmap } from '@/platform/imaging/render';
import { UPLOAD_LIMIT } from '../boof';

/**
 * Elsewhere a look is known by its place in `poofFilters`, and a Poof that was written down holds
 * that number. Changing the order would give such a Poof another look.
 */
export interface PoofLook extends ColorLook {
  label: string;
  arabic: string;
}

/** The first one passes for the plain photo. */
export const poofFilters: readonly PoofLook[] = [
  { label: 'Filter', arabic: 'فلتر', saturation: 1.04, contrast: 1.035 },
  { label: 'Vivid', arabic: 'زاهي', saturation: 1.35, contrast: 1.06 },
  { label: 'Warm', arabic: 'دافئ', gains: [1.08, 1, 0.9] },
  { label: 'Cool', arabic: 'بارد', gains: [0.93, 1, 1.08] },
  { label: 'Chrome', arabic: 'كروم', saturation: 1.42, contrast: 1.18 },
  { label: 'Fade', arabic: 'باهت', saturation: 0.68, contrast: 0.83, lift: 0.04 },
  {
    label: 'Instant',
    arabic: 'فوري',
    saturation: 0.77,
    contrast: 0.9,
    gains: [1.09, 1.04, 0.89],
    lift: 0.05,
  },
  { label: 'Process', arabic: 'معالجة', saturation: 0.86, contrast: 1.1, gains: [0.93, 1.07, 1.05] },
  {
    label: 'Transfer',
    arabic: 'نقل',
    saturation: 0.8,
    contrast: 1.16,
    gains: [1.05, 1.01, 0.87],
    lift: 0.02,
  },
  { label: 'Mono', arabic: 'أحادي', saturation: 0 },
  { label: 'Tonal', arabic: 'درجات', saturation: 0, contrast: 0.84 },
  { label: 'Noir', arabic: 'نوار', saturation: 0, contrast: 1.43 },
];

/**
 * Keeps the proportions: 4000x3000 becomes 1440x1080 within 1440x2520, and that becomes 120x90
 * within 120x240.
 */
const shrunk = (photo: Bitmap, width: number, height: number): Bitmap =>
  photo.draw({ ...fitted(photo, width, height), sharpening: 0.1 });

/**
 * Leaves `photo` untouched and unreleased, so several looks can be drawn from it at once.
 */
const decorate = (photo: Bitmap, look: PoofLook): Promise<string> =>
  withBitmap(photo.draw({ width: photo.width, height: photo.height, colors: colorMatrix(look) }), (drawn) =>
    drawn.jpegUrl(94),
  );

/**
 * What all looks have in common, and most of their work: the photo decoded, at the size of a screen and sharpened.
 * The caller releases it.
 */
export const openPoofPhoto = async (path: string): Promise<Bitmap> =>
  withBitmap(await decodePicture(path), (original) => shrunk(original, 1440, 2520));

/** An opened photo in a look, as a data URL. */
export const renderPoofPhoto = async (photo: Bitmap, look: number): Promise<string> =>
  decorate(photo, poofFilters[look] ?? poofFilters[0]);

/** A thumbnail for each look. */
export const renderPoofFilterPreviews = async (photo: Bitmap): Promise<string[]> =>
  withBitmap(shrunk(photo, 120, 240), (small) =>
    Promise.all(poofFilters.map((look) => decorate(small, look))),
  );

/**
 * The size is that of the JPEG, which may be smaller than the snapshot.
 */
export interface PoofJpeg extends Size {
  bytes: Uint8Array;
}

/**
 * Tried from the front and the first that fits is taken, so they must stay in falling order. With
 * four sizes that makes at most 20 encodings.
 */
const QUALITIES = [86, 78, 68, 56, 42];
const SIZES = 4;

async function bestWithinLimit(drawn: Bitmap): Promise<Uint8Array | undefined> {
  for (const quality of QUALITIES) {
    const bytes = await drawn.jpeg(quality);
    // An empty result counts as a failure, and so does one of exactly the limit.
    if (bytes.length > 0 && bytes.length < UPLOAD_LIMIT) return bytes;
  }
  return undefined;
}

/** The editor's snapshot as a JPEG that the server takes: quality gives way first, then size. */
export const encodePoofCanvas = async (snapshot: Uint8Array): Promise<PoofJpeg> =>
  withBitmap(await decodePicture(snapshot), async (canvas) => {
    // The width at which the height is 2340, but no more than 1080: a 1080x2400 canvas starts at
    // 1053, a 1080x1920 one at 1080. A smaller snapshot is enlarged to this.
    let width = Math.min(1080, Math.round((2340 * canvas.width) / canvas.height));
    for (let tried = 0; tried < SIZES; tried += 1) {
      const height = Math.round((width * canvas.height) / canvas.width);
      const bytes = await withBitmap(canvas.draw({ width, height }), bestWithinLimit);
      if (bytes) return { bytes, width, height };
      // Each step leaves about two thirds of the pixels: 1080, 885, 725, 594. The height is worked
      // out again from the canvas, so rounding does not add up.
      width = Math.floor(width * 0.82);
    }
    throw new Error('Could not prepare the photo within the upload limit.');
  });
