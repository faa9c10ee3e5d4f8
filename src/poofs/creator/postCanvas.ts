import type { RefObject } from 'react';
import type { View } from 'react-native';
import { captureCard } from '@/design/capture';
import { dropScratchFile, scratchFile } from '@/platform/storage/scratch';
import { type BoofUpload, createBoof } from '../boofCalls';
import { encodePoofCanvas } from './looks';

const nextFrame = () => new Promise((resolve) => requestAnimationFrame(resolve));

/**
 * Posts the canvas as it is drawn: whatever was put on the photo travels only as a part of the picture. Its maker may have
 * left the app already, and what is then being written down must not come after.
 */
export async function postCanvas(
  canvas: RefObject<View | null>,
  userId: string,
  key: string,
  details: Omit<BoofUpload, 'uri'>,
  whenKept: () => Promise<unknown>,
): Promise<void> {
  // The selection's frame has to leave the screen first.
  await nextFrame();
  await nextFrame();
  const { bytes, width, height } = await encodePoofCanvas(await captureCard(canvas, 'photo'));
  const uri = await scratchFile(bytes, 'image/jpeg');
  try {
    await whenKept();
    await createBoof(userId, key, { ...details, uri, width, height });
  } finally {
    dropScratchFile(uri);
  }
}
