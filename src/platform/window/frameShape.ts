import type { Size } from '../geometryTypes';

export interface Frame extends Size {
  left: number;
  top: number;
}

/** Up to this width a window is a phone itself. */
const WIDEST_PHONE = 520;
const PHONE = { short: 420, long: 900 };

/** Where the app stands in a browser's window: all over a narrow one, as a phone in the middle of a wide one. */
export function frameIn(window: Size, landscape: boolean): Frame {
  if (window.width <= WIDEST_PHONE) return { left: 0, top: 0, ...window };
  const width = landscape ? Math.min(window.width, PHONE.long) : PHONE.short;
  const height = landscape ? Math.min(window.height, PHONE.short) : window.height;
  // Whole points: half ones would blur every line.
  const left = Math.floor((window.width - width) / 2);
  const top = Math.floor((window.height - height) / 2);
  return { left, top, width, height };
}
