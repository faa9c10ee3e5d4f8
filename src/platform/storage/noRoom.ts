import type { File } from 'expo-file-system';

export const NO_ROOM = 'There is no room left on this phone. Delete something, then try again.';

/** Of some bytes the library writes as many as there is room for, and says nothing of the rest. */
export function writeWhole(file: File, content: Uint8Array, append = false): void {
  const before = append ? file.size : 0;
  file.write(content, { append });
  if (file.size !== before + content.length) throw new Error(NO_ROOM);
}
