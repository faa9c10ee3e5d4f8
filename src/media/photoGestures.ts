import { clamp } from '@/core/clamp';
import type { Size } from '@/platform/geometryTypes';

/** How the viewer moves and enlarges a photo; x and y are points from the middle. */
export interface PhotoPose {
  zoom: number;
  x: number;
  y: number;
}

export const AT_REST: PhotoPose = { zoom: 1, x: 0, y: 0 };
export const CLOSER: PhotoPose = { zoom: 2, x: 0, y: 0 };

const GREATEST_ZOOM = 4;
const TAP_REACH = 8;
const CLOSE_DISTANCE = 100;
const TURN_DISTANCE = 55;
const DOUBLE_TAP = 270;

const within = (value: number, limit: number) => clamp(value, -limit, limit);
/** The way an enlarged photo may go before its edge comes in. */
const slack = (length: number, zoom: number) => (length * (zoom - 1)) / 2;

/** Two fingers whose distance has grown by `spread` since the gesture began. */
export function pinched(start: PhotoPose, spread: number, { width, height }: Size): PhotoPose {
  const zoom = clamp(start.zoom * spread, 1, GREATEST_ZOOM);
  return { zoom, x: within(start.x, slack(width, zoom)), y: within(start.y, slack(height, zoom)) };
}

export function panned(start: PhotoPose, dx: number, dy: number, { width, height }: Size): PhotoPose {
  const { zoom, x, y } = start;
  return { zoom, x: within(x + dx, slack(width, zoom)), y: within(y + dy, slack(height, zoom)) };
}

/** The meaning of one finger's way, once it has left the photo. */
export function meaningOf(
  dx: number,
  dy: number,
  zoom: number,
): 'tap' | 'close' | 'next' | 'previous' | null {
  const across = Math.abs(dx);
  const along = Math.abs(dy);
  if (across < TAP_REACH && along < TAP_REACH) return 'tap';
  // An enlarged photo is moved by the same finger.
  if (zoom !== 1) return null;
  if (along > CLOSE_DISTANCE && along > across) return 'close';
  if (across > TURN_DISTANCE && across > along) return dx < 0 ? 'next' : 'previous';
  return null;
}

export const isDoubleTap = (earlier: number, now: number): boolean => now - earlier < DOUBLE_TAP;
