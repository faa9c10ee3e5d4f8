import type { RefObject } from 'react';
import type { View } from 'react-native';
import { captureRef, releaseCapture } from 'react-native-view-shot';
import { files } from '../storage/files';

/** The phone has them from the start. */
export const captureTools = async () => {};

/** The mounted view as a PNG file's bytes, just as it stands on screen; null when there is no such view. */
export async function captureView(view: RefObject<View | null>): Promise<Uint8Array | null> {
  if (!view.current) return null;
  const file = await captureRef(view, { format: 'png', result: 'tmpfile' });
  try {
    return await files.readBytes(file.startsWith('/') ? `file://${file}` : file);
  } finally {
    releaseCapture(file);
  }
}
