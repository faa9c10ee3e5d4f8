// Phone, browser and server all have these; the phone's types do not say so.
declare const TextEncoder: new () => { encode(text: string): Uint8Array };
declare const TextDecoder: new () => { decode(bytes: Uint8Array): string };
declare function btoa(binary: string): string;
declare function atob(text: string): string;

/**
 * Each byte becomes one argument of `String.fromCharCode`, and too many at once overflow the call
 * stack. So 10000 bytes go as 4096, 4096 and 1808.
 */
const CHUNK = 4096;

export const utf8 = (text: string): Uint8Array => new TextEncoder().encode(text);
/**
 * Malformed bytes do not throw; they become replacement characters.
 */
export const fromUtf8 = (bytes: Uint8Array): string => new TextDecoder().decode(bytes);

export function base64(bytes: Uint8Array): string {
  let binary = '';
  for (let start = 0; start < bytes.length; start += CHUNK) {
    binary += String.fromCharCode(...bytes.subarray(start, start + CHUNK));
  }
  return btoa(binary);
}

export function fromBase64(text: string): Uint8Array {
  // Gives one character per byte, codes 0 to 255, and throws on text that is not base64.
  const binary = atob(text);
  const bytes = new Uint8Array(binary.length);
  for (let index = 0; index < bytes.length; index++) bytes[index] = binary.charCodeAt(index);
  return bytes;
}
