import { files } from '../storage/files';
import type { Bitmap } from './imagingTypes';

/** The upright picture of a file or of its bytes. The drawing library is started by the first call. */
export async function decodePicture(source: string | Uint8Array): Promise<Bitmap> {
  const { decode } = await import('./skia');
  return decode(typeof source === 'string' ? await files.readBytes(source) : source);
}
