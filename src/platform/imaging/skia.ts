import {
  FilterMode,
  ImageFormat,
  MipmapMode,
  type SkImage,
  Skia,
  TileMode,
} from '@shopify/react-native-skia';
import type { Size } from '../geometryTypes';
import { pixelRatio } from '../views/pixelRatio';
import { frame } from './geometry';
import { type Bitmap, type Drawing, NO_SURFACE, UNREADABLE } from './imagingTypes';

/** How many pixels the library draws to a point, on every display: as many as the one had on which it was started. */
export const pixelsToPoint = pixelRatio();

function sharpener(share: number, { width, height }: Size) {
  const kernel = [0, -share, 0, -share, 1 + 4 * share, -share, 0, -share, 0];
  const edges = { x: 0, y: 0, width, height };
  return Skia.ImageFilter.MakeMatrixConvolution(3, 3, kernel, 1, 0, 1, 1, TileMode.Clamp, false, null, edges);
}

function paint(image: SkImage, drawing: Drawing): SkImage {
  const { width, height, colors, sharpening } = drawing;
  const surface = Skia.Surface.Make(width, height);
  if (!surface) throw new Error(NO_SURFACE);
  const filters = Skia.Paint();
  const recolor = colors ? Skia.ColorFilter.MakeMatrix([...colors]) : null;
  const sharpen = sharpening ? sharpener(sharpening, drawing) : null;
  try {
    if (recolor) filters.setColorFilter(recolor);
    if (sharpen) filters.setImageFilter(sharpen);
    const canvas = surface.getCanvas();
    // In a layer the filters meet the pixels of the drawing, not the many more of the photo.
    canvas.saveLayer(filters);
    canvas.clear(Skia.Color('#FFFFFF'));
    const pen = {
      translate: (x: number, y: number) => canvas.translate(x, y),
      scale: (x: number, y: number) => canvas.scale(x, y),
      turn: (quarters: number) => canvas.rotate(quarters * 90, 0, 0),
    };
    frame(pen, { width: image.width(), height: image.height() }, drawing);
    canvas.drawImageOptions(image, 0, 0, FilterMode.Linear, MipmapMode.None);
    canvas.restore();
    return surface.makeImageSnapshot();
  } finally {
    for (const resource of [recolor, sharpen, filters, surface]) resource?.dispose();
  }
}

const bitmapOf = (image: SkImage): Bitmap => ({
  width: image.width(),
  height: image.height(),
  draw: (drawing) => bitmapOf(paint(image, drawing)),
  jpeg: async (quality) => image.encodeToBytes(ImageFormat.JPEG, quality),
  jpegUrl: (quality) => `data:image/jpeg;base64,${image.encodeToBase64(ImageFormat.JPEG, quality)}`,
  release: () => image.dispose(),
});

export function decode(bytes: Uint8Array): Bitmap {
  // The library reads the whole buffer, also where the bytes are only a part of it.
  const isWhole = bytes.byteLength === bytes.buffer.byteLength;
  const data = Skia.Data.fromBytes(isWhole ? bytes : bytes.slice());
  try {
    const image = Skia.Image.MakeImageFromEncoded(data);
    if (!image) throw new Error(UNREADABLE);
    return bitmapOf(image);
  } finally {
    data.dispose();
  }
}
