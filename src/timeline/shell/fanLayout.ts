import type { Point } from '@/platform/geometryTypes';

export interface FanRoom {
  /** The middle of the button that the fan opens around. */
  centre: Point;
  width: number;
  top: number;
}

export const FAN_TIME = 585;
const TILE_TIME = 460;
const TILE_DELAY = 25;
const MARGIN = 6;

/** Tiles on a quarter circle around the button: the first level with it, the seventh straight above. */
export function fanLayout({ centre, width, top }: FanRoom) {
  const scale = Math.min(1.2, width / 499);
  const hit = Math.max(48, 72 * scale);
  const opensRight = centre.x < width / 2;
  const sideways = opensRight ? width - centre.x : centre.x;
  const reach = hit / 2 + MARGIN;
  const radius = Math.max(0, Math.min(244 * scale, sideways - reach, centre.y - top - reach));
  return {
    scale,
    hit,
    radius,
    offset(tile: number): Point {
      const angle = (tile * Math.PI) / 12;
      return { x: (opensRight ? 1 : -1) * radius * Math.cos(angle), y: -radius * Math.sin(angle) };
    },
  };
}

const FRAMES = 15;

/** Slow, fast, slow. */
const eased = (time: number) => (1 - Math.cos(Math.PI * time)) / 2;

/**
 * How a tile comes from the button to its place: fading in and turning on its way, in its own part of the whole opening.
 * The last one is still a little short of it when the fan stands.
 */
export function tileFrames(tile: number, place: Point) {
  return Array.from({ length: FRAMES }, (_, frame) => {
    const at = frame / (FRAMES - 1);
    const passed = (eased(at) * FAN_TIME - tile * TILE_DELAY) / TILE_TIME;
    const part = Math.min(1, Math.max(0, passed));
    return {
      at,
      opacity: part,
      x: (part - 1) * place.x,
      y: (part - 1) * place.y,
      rotate: 120 + part * (2.4 * tile - 12 - 120),
    };
  });
}
