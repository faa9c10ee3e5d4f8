// The page itself never scrolls, only lists inside it. Browsers then leave keys and wheel without effect,
// unless the focus or the pointer happens to be on such a list.
import { focusQuietly } from './covering';
import { frame } from './frame';

const SCROLL_KEYS = ['ArrowUp', 'ArrowDown', 'PageUp', 'PageDown', 'Home', 'End'];

const isScroller = (at: Element) =>
  at.scrollHeight > at.clientHeight && /auto|scroll/.test(getComputedStyle(at).overflowY);

const isStrip = (at: Element) =>
  at.scrollWidth > at.clientWidth && /auto|scroll/.test(getComputedStyle(at).overflowX);

function around(element: Element | null, fits: (at: Element) => boolean): HTMLElement | undefined {
  for (let at = element; at; at = at.parentElement) if (fits(at)) return at as HTMLElement;
}

function mainScroller() {
  const { left, top, width, height } = frame();
  return around(document.elementFromPoint(left + width / 2, top + height / 2), isScroller);
}

function onKeyDown({ key, target, defaultPrevented }: KeyboardEvent) {
  const focused = target as HTMLElement;
  const scrolls = SCROLL_KEYS.includes(key) || (key === ' ' && focused === document.body);
  if (!scrolls || defaultPrevented || focused.matches('input, textarea') || around(focused, isScroller))
    return;
  const scroller = mainScroller();
  // The browser scrolls what has the focus once this event is over.
  if (scroller) focusQuietly(scroller);
}

function onWheel({ target, deltaY }: WheelEvent) {
  if (target === document.documentElement) mainScroller()?.scrollBy(0, deltaY);
}

/** A press that moves less is a click. */
const SLOP = 6;

/** A row has no scroll bar, and most mice no sideways wheel: it is dragged as by a finger. */
function dragStrips() {
  let grip: { strip: HTMLElement; x: number; scrolled: number } | undefined;
  let dragged = false;

  const hold = ({ pointerType, button, target, clientX: x }: PointerEvent) => {
    const element = target as Element;
    const strip =
      pointerType === 'mouse' &&
      button === 0 &&
      !element.matches('input, textarea') &&
      around(element, isStrip);
    grip = strip ? { strip, x, scrolled: strip.scrollLeft } : undefined;
    dragged = false;
  };
  const drag = ({ clientX, buttons }: PointerEvent) => {
    if (!grip || !buttons) return;
    const { strip, x, scrolled } = grip;
    dragged ||= Math.abs(clientX - x) > SLOP;
    if (!dragged) return;
    // Pages would jump back at each small step.
    strip.style.scrollSnapType = 'none';
    strip.scrollLeft = scrolled + x - clientX;
  };
  const release = () => {
    grip?.strip.style.removeProperty('scroll-snap-type');
    grip = undefined;
  };
  const keepStill = (event: Event) => {
    if (grip) event.preventDefault();
  };
  const dropClick = (click: MouseEvent) => {
    if (dragged && click.detail > 0) click.stopPropagation();
    dragged = false;
  };

  window.addEventListener('pointerdown', hold, true);
  window.addEventListener('pointermove', drag, true);
  window.addEventListener('pointerup', release, true);
  window.addEventListener('click', dropClick, true);
  // The browser would carry a picture away, or mark the words.
  window.addEventListener('dragstart', keepStill, true);
  window.addEventListener('selectstart', keepStill, true);
}

/** Keys, and the wheel beside the frame, scroll the list in the middle of the app, and a mouse drags its rows. */
export function scrollFromAnywhere() {
  dragStrips();
  window.addEventListener('keydown', onKeyDown);
  window.addEventListener('wheel', onWheel, { passive: true });
}
