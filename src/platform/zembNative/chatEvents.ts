// What the device tells an open chat or post: a screenshot was taken, a picture was pasted.
import { emit, type NativeEvents } from './events';
import { onScreenshot } from './screenshots';

const watches = new Map<string, { remove(): void }>();

export async function screenshotWatch(key: string): Promise<void> {
  if (watches.has(key)) return;
  const watch = onScreenshot(() => emit('screenshot', { key }));
  watches.set(key, watch);
}

export async function screenshotUnwatch(key: string): Promise<void> {
  watches.get(key)?.remove();
  watches.delete(key);
}

let takesPictures = false;

export async function attachRichMediaPaste(): Promise<void> {
  takesPictures = true;
}

export async function detachRichMediaPaste(): Promise<void> {
  takesPictures = false;
}

/** Whether a chat that can be written in is in front. */
export const awaitsPictures = () => takesPictures;

/** For `PasteArea`, which stands around the field that pictures are pasted into. */
export function picturesPasted(items: NativeEvents['dmRichMedia']['items']): void {
  if (takesPictures && items.length > 0) emit('dmRichMedia', { items });
}
