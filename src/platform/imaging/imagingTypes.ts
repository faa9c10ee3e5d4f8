import type { Size } from '../geometryTypes';

export interface Rect extends Size {
  x: number;
  y: number;
}

/** One drawing of a picture onto a new one of the size given, in whole pixels. */
export interface Drawing extends Size {
  /** Quarter turns clockwise. */
  turns?: number;
  /** The piece of the turned picture that fills the drawing; all of it when absent. */
  crop?: Rect;
  /** Four rows (red, green, blue, alpha) of five: the weights of these channels and an offset from 0 to 1. */
  colors?: readonly number[];
  /** The share of its difference from each of its four neighbours that a pixel gains. Edges are clamped. */
  sharpening?: number;
}

/** Decoded pixels. They lie outside the script's memory: release each bitmap when its step is over. */
export interface Bitmap extends Size {
  /** The drawing is opaque: what shines through the picture is white. */
  draw(drawing: Drawing): Bitmap;
  /** The bytes of a JPEG file, at a quality from 0 to 100. */
  jpeg(quality: number): Promise<Uint8Array>;
  /** The same file as a data URL, which the encoders write faster than a script could. */
  jpegUrl(quality: number): string;
  release(): void;
}

export const UNREADABLE = 'Could not read the photo.';
export const NO_SURFACE = 'Could not prepare the photo.';
