/** The filters of a drawing on opaque pixels of four bytes each, for canvases that have none of their own. */

export function recolor(pixels: Uint8ClampedArray, matrix: readonly number[]): void {
  const [red, green, blue] = [0, 5, 10].map((start) => {
    const [r, g, b, alpha, offset] = matrix.slice(start, start + 5);
    // Alpha is 255 in every opaque pixel, so its weight joins the offset as one constant for each
    // channel.
    return { r, g, b, offset: (alpha + offset) * 255 };
  });
  for (let at = 0; at < pixels.length; at += 4) {
    // All three are read before any is written, since each result needs the old values.
    const r = pixels[at];
    const g = pixels[at + 1];
    const b = pixels[at + 2];
    // The clamped array rounds and keeps results within 0 to 255.
    pixels[at] = red.r * r + red.g * g + red.b * b + red.offset;
    pixels[at + 1] = green.r * r + green.g * g + green.b * b + green.offset;
    pixels[at + 2] = blue.r * r + blue.g * g + blue.b * b + blue.offset;
  }
}

/**
 * `width` counts pixels, not bytes, and has to be the picture's real one, or the neighbours above
 * and below would be wrong.
 */
export function sharpen(pixels: Uint8ClampedArray, width: number, share: number): void {
  // Neighbours are read from this copy, as those above and to the left are already changed in
  // `pixels`.
  const source = pixels.slice();
  const row = width * 4;
  for (let start = 0; start < source.length; start += row) {
    // A step of 0 at an edge makes the pixel its own neighbour, which adds no difference.
    const up = start > 0 ? -row : 0;
    const down = start + row < source.length ? row : 0;
    for (let x = 0; x < width; x += 1) {
      const left = x > 0 ? -4 : 0;
      const right = x < width - 1 ? 4 : 0;
      const first = start + x * 4;
      // Three channels only: alpha stays as it is.
      for (let at = first; at < first + 3; at += 1) {
        const around = source[at + up] + source[at + down] + source[at + left] + source[at + right];
        pixels[at] = source[at] + share * (4 * source[at] - around);
      }
    }
  }
}
