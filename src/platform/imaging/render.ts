import type { Bitmap, Drawing } from './imagingTypes';

/** Works with a bitmap and releases it, also when the work fails. */
export async function withBitmap<T>(bitmap: Bitmap, work: (bitmap: Bitmap) => Promise<T> | T): Promise<T> {
  try {
    return await work(bitmap);
  } finally {
    bitmap.release();
  }
}

/** One drawing of a picture as the bytes of a JPEG file. */
export const renderJpeg = (picture: Bitmap, drawing: Drawing, quality: number): Promise<Uint8Array> =>
  withBitmap(picture.draw(drawing), (drawn) => drawn.jpeg(quality));
