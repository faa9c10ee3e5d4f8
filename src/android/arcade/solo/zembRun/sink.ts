/** Takes one filled rectangle of a picture; later ones cover earlier ones. */
export interface Sink {
  (x: number, y: number, w: number, h: number, rgb: number, alpha?: number): void;
  /** The side of a letter's dot: near 1, and whole pixels, for a letter that loses a line cannot be read. */
  dot?: number;
}

export const WHITE = 0xffffff;
export const BLACK = 0x000000;

/** Draws a view enlarged by `scale` on whole pixels. Edges are rounded, not sizes, so that neighbours always meet. */
export function onPixels(
  fill: (x: number, y: number, w: number, h: number, rgb: number, alphaByte: number) => void,
  scale: number,
  width: number,
): Sink {
  const sink: Sink = (x, y, w, h, rgb, alpha = 1) => {
    const left = Math.round(x * scale);
    const top = Math.round(y * scale);
    const right = Math.round((x + w) * scale);
    const bottom = Math.round((y + h) * scale);
    if (right <= left || bottom <= top || right < 0 || left > width) return;
    fill(left, top, right - left, bottom - top, rgb, Math.round(alpha * 255));
  };
  sink.dot = Math.max(1, Math.round(scale)) / scale;
  return sink;
}
