/** To fetch them by their addresses takes longer than a page may have that is just being closed. */
const held = new Map<string, Blob>();

/** An address that pictures and players can load, for as long as the page lives or until it is dropped. */
export function addressOf(blob: Blob): string {
  const address = URL.createObjectURL(blob);
  held.set(address, blob);
  return address;
}

export const blobAt = (address: string): Blob | undefined => held.get(address);

export function dropAddress(address: string): void {
  URL.revokeObjectURL(address);
  held.delete(address);
}
