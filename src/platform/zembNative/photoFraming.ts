import type { Size } from '../geometryTypes';
import { turned } from '../imaging/geometry';
import type { Drawing, Rect } from '../imaging/imagingTypes';

/** Left, top, right and bottom of a piece of the turned picture, each from 0 to 1. */
export type CropArea = readonly [x0: number, y0: number, x1: number, y1: number];

export interface PhotoEditSpec {
  /** Quarter turns clockwise. */
  turns: number;
  /** Width by height; null keeps the picture's own. */
  aspect: number | null;
  scale: number;
  /** From -1 to 1: from one edge of the picture to the other, as far as the frame has room. */
  panX: number;
  panY: number;
  effect: string;
  /** A crop made by hand. It stands in place of aspect, zoom and pan: the box on screen is what comes out. */
  area: CropArea | null;
}

function cropOf(picture: Size, { aspect, scale, panX, panY, area }: PhotoEditSpec): Rect {
  if (area) {
    const [x0, y0, x1, y1] = area;
    const { width, height } = picture;
    return { x: x0 * width, y: y0 * height, width: (x1 - x0) * width, height: (y1 - y0) * height };
  }
  const ratio = aspect ?? picture.width / picture.height;
  const width = Math.min(picture.width, picture.height * ratio) / scale;
  const height = width / ratio;
  const x = ((picture.width - width) * (1 + panX)) / 2;
  const y = ((picture.height - height) * (1 + panY)) / 2;
  return { x, y, width, height };
}

/** Which piece of a photo an edit keeps; `sizeOf` tells how large a piece comes out. */
export function framing(photo: Size, spec: PhotoEditSpec, sizeOf: (piece: Size) => Size): Drawing {
  const crop = cropOf(turned(photo, spec.turns), spec);
  return { ...sizeOf(crop), turns: spec.turns, crop };
}
