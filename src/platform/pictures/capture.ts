import type { RefObject } from 'react';
import type { View } from 'react-native';
import { captureRef, releaseCapture } from 'react-native-view-shot';
import { files } from '../storage/files';
import { allThere } from './inCapturable';

/** The phone has them from the start. */
export const captureTools = async () => {};

/** To write a photo as PNG takes a phone seconds. */
const FORMATS = { drawing: { format: 'png' }, photo: { format: 'jpg', quality: 0.95 } } as const;

/**
 * The mounted view, just as it stands on screen, as the bytes of a PNG file, or of a JPEG file if it is mostly a photo; null
 * when there is no such view.
 */
export async function captureView(
  view: RefObject<View | null>,
  kind: keyof typeof FORMATS,
): Promise<Uint8Array | null> {
  await allThere();
  if (!view.current) return null;
  const file = await captureRef(view, { ...FORMATS[kind], result: 'tmpfile' });
  try {
    return await files.readBytes(file.startsWith('/') ? `file://${file}` : file);
  } finally {
    releaseCapture(file);
  }
}
