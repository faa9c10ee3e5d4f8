/** Takes one filled rectangle of a picture; later ones cover earlier ones. */
export type Sink = (x: number, y: number, w: number, h: number, rgb: number, alpha?: number) => void;

export const WHITE = 0xffffff;
export const BLACK = 0x000000;

/** Draws a view enlarged by `scale` on whole pixels. Edges are rounded, not sizes, so that neighbours always meet. */
export const onPixels =
  (
    fill: (x: number, y: number, w: number, h: number, rgb: number, alphaByte: number) => void,
    scale: number,
    width: number,
  ): Sink =>
  (x, y, w, h, rgb, alpha = 1) => {
    const left = Math.round(x * scale);
    const top = Math.round(y * scale);
    const right = Math.round((x + w) * scale);
    const bottom = Math.round((y + h) * scale);
    if (right <= left || bottom <= top || right < 0 || left > width) return;
    fill(left, top, right - left, bottom - top, rgb, Math.round(alpha * 255));
  };
