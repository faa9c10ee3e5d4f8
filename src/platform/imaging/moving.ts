/** Whether a file is a WebP picture that moves, by its beginning. Written anew it would stand still. */
export const isMovingWebp = (file: Uint8Array): boolean =>
  String.fromCharCode(...file.subarray(8, 16)) === 'WEBPVP8X' && (file[20] & 2) > 0;
