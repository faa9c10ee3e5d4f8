/*
 * Decodes, draws and encodes pictures with the browser's canvas. `decodePicture` wraps an
 * ImageBitmap, and each `draw` paints onto a new canvas and wraps that, so the source stays usable
 * and both need their own release.
 */
import { storedBlob } from '../storage/files.web';
import { frame } from './geometry';
import { type Bitmap, type Drawing, NO_SURFACE, UNREADABLE } from './imagingTypes';
import { bytesIn, jpegUrlOf } from './jpeg.web';
import { recolor, sharpen } from './pixels';

function paint(picture: ImageBitmap | HTMLCanvasElement, drawing: Drawing): HTMLCanvasElement {
  const { width, height, colors, sharpening } = drawing;
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  // Every drawing is read back, by a filter or the encoder: the graphics card would only be a detour.
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context) throw new Error(NO_SURFACE);
  // The white ground makes every pixel opaque, which `recolor` counts on when it treats alpha as a
  // constant.
  context.fillStyle = '#FFFFFF';
  context.fillRect(0, 0, width, height);
  context.imageSmoothingQuality = 'medium';
  const pen = {
    translate: context.translate.bind(context),
    scale: context.scale.bind(context),
    turn: (quarters: number) => context.rotate((quarters * Math.PI) / 2),
  };
  // Must come before `drawImage`, as a canvas transform affects only what is drawn after it.
  frame(pen, picture, drawing);
  context.drawImage(picture, 0, 0);
  if (colors || sharpening) {
    const pixels = context.getImageData(0, 0, width, height);
    // Sharpening comes second, so it works on the differences between the new colours.
    if (colors) recolor(pixels.data, colors);
    if (sharpening) sharpen(pixels.data, width, sharpening);
    context.putImageData(pixels, 0, 0);
  }
  return canvas;
}

function bitmapOf(picture: ImageBitmap | HTMLCanvasElement): Bitmap {
  const { width, height } = picture;
  const jpegUrl = (quality: number) =>
    jpegUrlOf('close' in picture ? paint(picture, { width, height }) : picture, quality);
  return {
    width,
    height,
    draw: (drawing) => bitmapOf(paint(picture, drawing)),
    jpeg: async (quality) => bytesIn(jpegUrl(quality)),
    jpegUrl,
    release() {
      // A canvas has no `close`; setting its width to 0 discards its pixels.
      if ('close' in picture) picture.close();
      else picture.width = 0;
    },
  };
}

export async function decodePicture(source: string | Uint8Array): Promise<Bitmap> {
  const file = typeof source === 'string' ? await storedBlob(source) : new Blob([source as BlobPart]);
  try {
    return bitmapOf(await createImageBitmap(file));
  } catch {
    throw new Error(UNREADABLE);
  }
}
