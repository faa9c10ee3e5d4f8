/*
 * Checks the arithmetic of photo edits without drawing anything: turning, zoom and pan limits,
 * dragging the crop box, and the piece of a photo that framing picks for a spec.
 */
import { expect, it } from 'vitest';
import { fitted } from '@/platform/imaging/geometry';
import { type CropArea, framing, type PhotoEditSpec } from '@/platform/zembNative/photoFraming';
import {
  dragged,
  type Grip,
  panned,
  previewSpec,
  rotated,
  UNEDITED,
  withFreeCrop,
  zoomed,
} from './photoEdits';

const area: CropArea = [0.1, 0.2, 0.5, 0.6];
/**
 * Sums such as 1 - 0.6 miss their decimal value by a hair, so edges are compared approximately.
 */
const about = (values: readonly number[]) => values.map((value) => expect.closeTo(value));

it('turns the crop box with the picture, and back in four turns', () => {
  const once = rotated({ ...UNEDITED, area });
  expect(once.area).toEqual(about([0.4, 0.1, 0.8, 0.5]));
  expect(rotated(rotated(rotated(once)))).toEqual({ ...UNEDITED, area: about(area) });
});

it('keeps zoom and pan within their bounds and on their steps', () => {
  expect(zoomed(UNEDITED, -1).scale).toBe(1);
  expect(zoomed({ ...UNEDITED, scale: 6 }, 1).scale).toBe(6);
  const pan = (steps: number[]) => steps.reduce((spec, step) => panned(spec, 'panX', step), UNEDITED).panX;
  expect(pan([1, 1, 1, 1, 1, 1])).toBe(1);
  expect(pan([1, 1, 1, -1, -1, -1])).toBe(0);
});

it('previews the whole turned picture under a crop box', () => {
  const free = zoomed(withFreeCrop({ ...UNEDITED, aspect: 1, turns: 1, effect: 'mono' }), 1);
  expect(free.area).toEqual([0, 0, 1, 1]);
  expect(previewSpec(free)).toEqual({ ...UNEDITED, turns: 1, effect: 'mono' });
});

// Dragging far past the border shows the limits: the whole box stops at the border with its size
// kept, while a single edge stops 0.1 short of the opposite one.
it.each<[Grip, number, number, CropArea]>([
  [[0, 0], 2, -2, [0.6, 0, 1, 0.4]],
  [[-1, 0], 2, 2, [0.4, 0.2, 0.5, 0.6]],
  [[1, 1], 2, -2, [0.1, 0.2, 1, 0.3]],
  [[0, -1], 2, -0.1, [0.1, 0.1, 0.5, 0.6]],
])('drags the grip %j by %d, %d', (grip, dx, dy, expected) => {
  expect(dragged(area, grip, dx, dy)).toEqual(about(expected));
});

// At scale 4 the crop is 1000 by 750, and panY 1 puts it at the bottom, 3000 - 750 = 2250. It is
// not enlarged to 2000. With an area, scale has no effect.
it.each<[Partial<PhotoEditSpec>, crop: number[], size: number[]]>([
  [{}, [0, 0, 4000, 3000], [2000, 1500]],
  [{ turns: 1 }, [0, 0, 3000, 4000], [1500, 2000]],
  [{ aspect: 1, panX: -1, panY: 1 }, [0, 0, 3000, 3000], [2000, 2000]],
  [{ scale: 4, panY: 1 }, [1500, 2250, 1000, 750], [1000, 750]],
  [{ turns: 3, scale: 2, area: [0.5, 0.25, 1, 0.5] }, [1500, 1000, 1500, 1000], [1500, 1000]],
])('frames a photo for %j', (edit, [x, y, width, height], size) => {
  const drawing = framing({ width: 4000, height: 3000 }, { ...UNEDITED, ...edit }, (piece) =>
    fitted(piece, 2000),
  );
  expect(drawing.crop).toEqual({ x, y, width, height });
  expect([drawing.width, drawing.height]).toEqual(size);
});
