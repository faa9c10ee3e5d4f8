import { distance, type Touch } from '@/platform/touch/touches';

/** Where the viewer goes from a Poof. */
export type Exit = 'next' | 'close';

/** A swipe down closes and a quick tap goes on; any other touch has only held the time. */
export function exitOf(down: Touch, up: Touch): Exit | null {
  if (up.y - down.y > 110 && Math.abs(up.x - down.x) < 90) return 'close';
  return distance(down, up) < 24 && up.time - down.time < 180 ? 'next' : null;
}

/** A square that still covers the window when it is turned, in rows of cells for one text each. */
export function watermarkGrid(text: string, width: number, height: number) {
  const side = Math.ceil(Math.hypot(width, height)) + 100;
  const cell = Math.max(90, 8 * text.length + 34);
  return { side, cell, rows: Math.ceil(side / 94), cells: Math.ceil(side / cell) + 1 };
}
