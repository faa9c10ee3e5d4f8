/** The file that a canvas has put into a data URL. */
export function bytesIn(address: string): Uint8Array {
  const text = atob(address.slice(address.indexOf(',') + 1));
  const bytes = new Uint8Array(text.length);
  for (let at = 0; at < bytes.length; at += 1) bytes[at] = text.charCodeAt(at);
  return bytes;
}

/** Encodes at once. `toBlob` waits for an idle moment, which after a tap can be a whole second away. */
export const jpegUrlOf = (canvas: HTMLCanvasElement, quality: number): string =>
  canvas.toDataURL('image/jpeg', quality / 100);

export const jpegOf = (canvas: HTMLCanvasElement, quality: number): Uint8Array =>
  bytesIn(jpegUrlOf(canvas, quality));
