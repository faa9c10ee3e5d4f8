/** Encodes at once. `toBlob` waits for an idle moment, which after a tap can be a whole second away. */
export function jpegOf(canvas: HTMLCanvasElement, quality: number): Uint8Array {
  const address = canvas.toDataURL('image/jpeg', quality / 100);
  const text = atob(address.slice(address.indexOf(',') + 1));
  const bytes = new Uint8Array(text.length);
  for (let at = 0; at < bytes.length; at += 1) bytes[at] = text.charCodeAt(at);
  return bytes;
}
