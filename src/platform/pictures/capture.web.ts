import type { RefObject } from 'react';
import type { View } from 'react-native';
import { bytesIn } from '../imaging/jpeg.web';

/** A laptop's own density would leave a card too small for the phones that it is sent to. */
const LEAST_WIDTH = 1080;

/** What taking a picture needs, for whoever will take one later, without a connection perhaps. */
export const captureTools = () => import('modern-screenshot');

export async function captureView(view: RefObject<View | null>, _kind: string): Promise<Uint8Array | null> {
  const element = view.current as HTMLElement | null;
  if (!element?.isConnected) return null;
  const { domToPng } = await captureTools();
  const scale = Math.max(window.devicePixelRatio, LEAST_WIDTH / element.offsetWidth);
  // The library takes the outermost view out of its place, and its round corners would no longer cut what lies in it.
  return bytesIn(await domToPng(element, { scale, style: { position: 'relative' } }));
}
