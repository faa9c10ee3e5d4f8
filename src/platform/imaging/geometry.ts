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

/**
 * Of a photo that is chosen. It is more than is kept in the end: an editor may cut a piece out of it. The cameras of most cheap
 * phones have as many, and to make their photos a little smaller would only cost time and memory.
 */
export const CHOSEN_PIXELS = 4208 * 3120;
/** As many pixels as a screen can use of a photo. */
export const PHOTO_PIXELS = 2048 * 1536;
/** No WebP file can hold a longer one. */
const LONGEST_SIDE = 16_383;

/** The size at which a photo is kept. Its area is bounded and not its sides: a tall screenshot is to stay readable. */
export function photoSize({ width, height }: Size, mostPixels = PHOTO_PIXELS): Size {
  const scale = Math.min(1, Math.sqrt(mostPixels / (width * height)), LONGEST_SIDE / Math.max(width, height));
  // Never rounded up, or the next who bounds the photo would draw it anew for one pixel.
  const side = (length: number) => Math.max(1, Math.floor(length * scale + 1e-6));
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
