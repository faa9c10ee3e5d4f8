/** Fills whole pixels of the display with a 24-bit colour under an alpha of 0 to 255. */
export type FillRect = (x: number, y: number, w: number, h: number, rgb: number, alpha: number) => void;

export interface RectCanvasProps {
  width: number;
  height: number;
  /** Covers the whole canvas, which is so many pixels of the display wide. Called whenever the canvas is drawn. */
  paint(fill: FillRect, pixelsWide: number): void;
}
