import { storedBlob } from '../storage/files.web';
import { frame } from './geometry';
import { type Bitmap, type Drawing, NO_SURFACE, UNREADABLE } from './imagingTypes';
import { convolve, recolor } from './pixels';

function paint(picture: ImageBitmap | OffscreenCanvas, drawing: Drawing): OffscreenCanvas {
  const { width, height, colors, kernel } = drawing;
  const canvas = new OffscreenCanvas(width, height);
  // Every drawing is read back, by a filter or the encoder: the graphics card would only be a detour.
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context) throw new Error(NO_SURFACE);
  context.fillStyle = '#FFFFFF';
  context.fillRect(0, 0, width, height);
  context.imageSmoothingQuality = 'medium';
  const pen = {
    translate: context.translate.bind(context),
    scale: context.scale.bind(context),
    turn: (quarters: number) => context.rotate((quarters * Math.PI) / 2),
  };
  frame(pen, picture, drawing);
  context.drawImage(picture, 0, 0);
  if (colors || kernel) {
    const pixels = context.getImageData(0, 0, width, height);
    if (colors) recolor(pixels.data, colors);
    if (kernel) convolve(pixels.data, width, kernel);
    context.putImageData(pixels, 0, 0);
  }
  return canvas;
}

function bitmapOf(picture: ImageBitmap | OffscreenCanvas): Bitmap {
  const { width, height } = picture;
  return {
    width,
    height,
    draw: (drawing) => bitmapOf(paint(picture, drawing)),
    async jpeg(quality) {
      const canvas = 'convertToBlob' in picture ? picture : paint(picture, { width, height });
      const file = await canvas.convertToBlob({ type: 'image/jpeg', quality: quality / 100 });
      return new Uint8Array(await file.arrayBuffer());
    },
    release() {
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
