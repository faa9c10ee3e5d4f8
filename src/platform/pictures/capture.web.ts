import type { RefObject } from 'react';
import type { View } from 'react-native';
import { bytesIn } from '../imaging/jpeg.web';

export async function captureView(view: RefObject<View | null>): Promise<Uint8Array | null> {
  const element = view.current as unknown as HTMLElement | null;
  if (!element?.isConnected) return null;
  const { domToPng } = await import('modern-screenshot');
  return bytesIn(await domToPng(element, { scale: window.devicePixelRatio }));
}
