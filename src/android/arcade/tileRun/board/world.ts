// The table is a large world, of which the screen shows a part. Here: what part, and how large things are in it.

import { clamp } from '@/core/clamp';
import type { Point, Size } from '@/platform/geometryTypes';

/** Where the world's corner lies on the canvas, and the zoom. */
export interface CanvasView extends Point {
  scale: number;
}

export const WORLD: Size = { width: 1920, height: 1080 };
export const HOME: CanvasView = { x: 0, y: 0, scale: 1 };
const MAX_ZOOM = 1.8;

/** A tile's height, in its widths. */
export const TILE_SHAPE = 1.34;
export const RACK_GAP = 2.5;

const fitScale = ({ width, height }: Size) => Math.min(1, width / WORLD.width, height / WORLD.height);

/** The world covers the canvas where it is larger, and stands in its middle where it is smaller. */
export function boundView(view: CanvasView, canvas: Size): CanvasView {
  const scale = clamp(view.scale, fitScale(canvas), MAX_ZOOM);
  const bound = (at: number, free: number) => (free >= 0 ? free / 2 : clamp(at, free, 0));
  return {
    x: bound(view.x, canvas.width - WORLD.width * scale),
    y: bound(view.y, canvas.height - WORLD.height * scale),
    scale,
  };
}

/** Zooms around the middle of the canvas. */
export function zoomed(view: CanvasView, factor: number, canvas: Size): CanvasView {
  const { scale } = boundView({ ...view, scale: view.scale * factor }, canvas);
  const around = (middle: number, at: number) => middle - ((middle - at) * scale) / view.scale;
  return boundView(
    { x: around(canvas.width / 2, view.x), y: around(canvas.height / 2, view.y), scale },
    canvas,
  );
}

export function isAwayFromHome({ x, y, scale }: CanvasView, canvas: Size): boolean {
  const home = boundView(HOME, canvas);
  return Math.abs(scale - 1) > 0.03 || Math.abs(x - home.x) > 10 || Math.abs(y - home.y) > 10;
}

/** The widths of the tiles, for the width of the screen's middle column and the height of the window. */
export function tileWidths({ width, height }: Size, columns: number) {
  const fitting = (width - 18 - (columns - 1) * RACK_GAP) / columns;
  return {
    rack: clamp(Math.min(fitting, (height * 0.28 - 10) / (2 * TILE_SHAPE)), 12, 33),
    table: clamp((width - 18) / 21, 21, 29),
  };
}
