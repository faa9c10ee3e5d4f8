import type { RefObject } from 'react';
import type { View } from 'react-native';
import { captureView } from '@/platform/pictures/capture';

/** A card as it is drawn on screen, as the bytes of a PNG file. Give the view `collapsable={false}`. */
export async function captureCard(view: RefObject<View | null>): Promise<Uint8Array> {
  const picture = await captureView(view);
  if (!picture?.length) throw new Error('Could not render the card.');
  return picture;
}
