import type { Size } from '../geometryTypes';
import type { Drawing } from './imagingTypes';

export const turned = ({ width, height }: Size, turns: number): Size =>
  turns % 2 ? { width: height, height: width } : { width, height };

/** The size in whole pixels at which a picture fits within bounds; it is never enlarged. */
export function fitted({ width, height }: Size, maxWidth: number, maxHeight = maxWidth): Size {
  const scale = Math.min(1, maxWidth / width, maxHeight / height);
  const side = (length: number) => Math.max(1, Math.round(length * scale));
  return { width: side(width), height: side(height) };
}

interface Pen {
  translate(x: number, y: number): void;
  scale(x: number, y: number): void;
  turn(quarters: number): void;
}

/** Moves a canvas so that the picture, drawn at its origin, comes out turned and cropped as asked. */
export function frame(pen: Pen, picture: Size, { width, height, turns = 0, crop }: Drawing): void {
  const upright = turned(picture, turns);
  const piece = crop ?? { x: 0, y: 0, ...upright };
  pen.scale(width / piece.width, height / piece.height);
  pen.translate(upright.width / 2 - piece.x, upright.height / 2 - piece.y);
  pen.turn(turns);
  pen.translate(-picture.width / 2, -picture.height / 2);
}
