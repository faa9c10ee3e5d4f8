/**
 * Fails, as a lost connection does, where a page or nothing at all has come in place of a file: that is the word of a gateway
 * or of a café's network, whatever the status says. It must not be kept as the photo or archive that was asked for.
 */
export function checkFile(size: number, type: string | null | undefined): void {
  if (size === 0 || type?.startsWith('text/')) throw new TypeError('Network request failed');
}
