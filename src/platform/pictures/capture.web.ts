import type { RefObject } from 'react';
import type { View } from 'react-native';

export async function captureView(view: RefObject<View | null>): Promise<Uint8Array | null> {
  const element = view.current as unknown as HTMLElement | null;
  if (!element?.isConnected) return null;
  const { domToBlob } = await import('modern-screenshot');
  const picture = await domToBlob(element, { type: 'image/png', scale: window.devicePixelRatio });
  return picture && new Uint8Array(await picture.arrayBuffer());
}
