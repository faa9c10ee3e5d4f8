import type { Ref, RefObject } from 'react';
import { View, type ViewProps } from 'react-native';
import { captureView } from '@/platform/pictures/capture';
import { InCapturable } from '@/platform/pictures/inCapturable';

/** A view that `captureCard` can take a picture of. */
export const Capturable = (props: ViewProps & { ref: Ref<View> }) => (
  <InCapturable value>
    <View collapsable={false} {...props} />
  </InCapturable>
);

/** A `Capturable` as it is drawn on screen, as the bytes of a PNG file; of a photo they may be those of a JPEG file. */
export async function captureCard(
  view: RefObject<View | null>,
  kind: 'drawing' | 'photo' = 'drawing',
): Promise<Uint8Array> {
  const picture = await captureView(view, kind);
  if (!picture?.length) throw new Error('Could not render the card.');
  return picture;
}
