import { clamp } from '@/core/clamp';
import type { CropArea, PhotoEditSpec } from '@/platform/zembNative/photoFraming';

export const UNEDITED: PhotoEditSpec = {
  turns: 0,
  aspect: null,
  scale: 1,
  panX: 0,
  panY: 0,
  effect: 'none',
  area: null,
};

export const ASPECTS: readonly (readonly [label: string, aspect: number | null])[] = [
  ['Original', null],
  ['Square', 1],
  ['4:5', 0.8],
  ['3:4', 0.75],
  ['4:3', 4 / 3],
  ['16:9', 16 / 9],
  ['9:16', 0.5625],
];

/** A run of taps asks for one preview. */
export const PREVIEW_DELAY_MS = 150;

const UNFRAMED = { aspect: null, scale: 1, panX: 0, panY: 0 };
const SMALLEST_CROP = 0.1;

export const withFreeCrop = (spec: PhotoEditSpec): PhotoEditSpec => ({
  ...spec,
  ...UNFRAMED,
  area: spec.area ?? [0, 0, 1, 1],
});

/** The crop box turns with the picture. */
export function rotated({ area, ...spec }: PhotoEditSpec): PhotoEditSpec {
  return { ...spec, turns: (spec.turns + 1) % 4, area: area && [1 - area[3], area[0], 1 - area[1], area[2]] };
}

export const zoomed = (spec: PhotoEditSpec, steps: number): PhotoEditSpec => ({
  ...spec,
  scale: clamp(spec.scale + steps * 0.25, 1, 6),
});

/** Counts in fifths, so that there and back is the middle again. */
export const panned = (spec: PhotoEditSpec, axis: 'panX' | 'panY', steps: number): PhotoEditSpec => ({
  ...spec,
  [axis]: clamp(Math.round(spec[axis] * 5) + steps, -5, 5) / 5,
});

/** Under a crop box lies the whole turned picture. */
export const previewSpec = (spec: PhotoEditSpec): PhotoEditSpec =>
  spec.area ? { ...spec, ...UNFRAMED, area: null } : spec;

/** The edges that a grip holds: -1 the left or top one, 1 the other, 0 neither. Holding none moves the box. */
export type Grip = readonly [x: -1 | 0 | 1, y: -1 | 0 | 1];

function stretched(from: number, to: number, edge: number, by: number): [number, number] {
  if (edge < 0) return [Math.min(to - SMALLEST_CROP, Math.max(0, from + by)), to];
  if (edge > 0) return [from, Math.max(from + SMALLEST_CROP, Math.min(1, to + by))];
  return [from, to];
}

/** The area after a grip was dragged by shares of the picture's width and height. */
export function dragged([x0, y0, x1, y1]: CropArea, [x, y]: Grip, dx: number, dy: number): CropArea {
  if (x === 0 && y === 0) {
    const across = clamp(dx, -x0, 1 - x1);
    const down = clamp(dy, -y0, 1 - y1);
    return [x0 + across, y0 + down, x1 + across, y1 + down];
  }
  const [left, right] = stretched(x0, x1, x, dx);
  const [top, bottom] = stretched(y0, y1, y, dy);
  return [left, top, right, bottom];
}
