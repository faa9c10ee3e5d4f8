// The page's body is the phone: the app and its dialogs stand in it, and all sizes and places count from it.
import { createEvent } from '../event';
import { type Frame, frameIn } from './frameShape';

const changed = createEvent();
let landscapes = 0;
let current: Frame | undefined;

function windowSize() {
  const view = window.visualViewport;
  if (!view) return { width: window.innerWidth, height: window.innerHeight };
  // Zooming with two fingers must not lay the app out anew.
  return { width: Math.round(view.width * view.scale), height: Math.round(view.height * view.scale) };
}

function place(): Frame {
  const size = windowSize();
  const placed = frameIn(size, landscapes > 0);
  const { left, top, width, height } = placed;
  const fills = width === size.width && height === size.height;
  // With `contain`, what is fixed to the window is fixed to the body.
  document.body.style.cssText = fills
    ? ''
    : `position: fixed; contain: strict; overflow: clip;
       left: ${left}px; top: ${top}px; width: ${width}px; height: ${height}px;
       border-radius: ${top > 0 ? 20 : 0}px; box-shadow: 0 0 0 1px #8882, 0 8px 48px #0002`;
  return placed;
}

function placeAgain() {
  current = place();
  changed.tell();
}

export function frame(): Frame {
  if (!current) {
    current = place();
    (window.visualViewport ?? window).addEventListener('resize', placeAgain);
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
