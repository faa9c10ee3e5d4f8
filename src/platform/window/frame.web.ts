// The page's body is the phone: the app and its dialogs stand in it, and all sizes and places count from it.
import { createEvent } from '../event';
import { type Frame, frameIn } from './frameShape';

const changed = createEvent();
let landscapes = 0;
let current: Frame | undefined;

/** A phone's keyboard lies over the page, and the browser moves what still shows down to the field. */
function inSight() {
  const view = window.visualViewport;
  if (!view) return { width: window.innerWidth, height: window.innerHeight, from: 0 };
  const { width, height, scale, offsetTop } = view;
  // Zooming with two fingers must not lay the app out anew.
  return {
    width: Math.round(width * scale),
    height: Math.round(height * scale),
    from: scale > 1 ? 0 : offsetTop,
  };
}

function place(): Frame {
  const { from, ...size } = inSight();
  const placed = frameIn(size, landscapes > 0);
  const { left, top, width, height } = placed;
  const fills = width === size.width && height >= document.documentElement.clientHeight - 1;
  // With `contain`, what is fixed to the window is fixed to the body.
  document.body.style.cssText = fills
    ? ''
    : `position: fixed; contain: strict; overflow: clip;
       left: ${left}px; top: ${from + top}px; width: ${width}px; height: ${height}px;
       border-radius: ${top > 0 ? 20 : 0}px; box-shadow: 0 0 0 1px #8882, 0 8px 48px #0002`;
  return { ...placed, top: from + top };
}

function placeAgain() {
  const before = frame();
  const placed = place();
  if (placed.width === before.width && placed.height === before.height) {
    Object.assign(before, placed);
    return;
  }
  current = placed;
  changed.tell();
  const writing = document.activeElement?.closest('input, textarea');
  // The browser has moved the page to the field, but no list that is lower now.
  if (writing) requestAnimationFrame(() => writing.scrollIntoView({ block: 'nearest' }));
}

export function frame(): Frame {
  if (!current) {
    current = place();
    (window.visualViewport ?? window).addEventListener('resize', placeAgain);
    window.visualViewport?.addEventListener('scroll', placeAgain);
  }
  return current;
}

export const onFrameChange = changed.on;

/** Turns the frame on its side; gives the function that ends this. */
export function turnFrame(): () => void {
  landscapes += 1;
  placeAgain();
  return () => {
    landscapes -= 1;
    placeAgain();
  };
}

export function placeInFrame(element: Element) {
  const { x, y, width, height } = element.getBoundingClientRect();
  const { left, top } = frame();
  return { x: x - left, y: y - top, width, height };
}
