// The page itself never scrolls, only lists inside it. Browsers then leave keys and wheel without effect,
// unless the focus or the pointer happens to be on such a list.
import { focusQuietly } from './covering';
import { frame } from './frame';

const SCROLL_KEYS = ['ArrowUp', 'ArrowDown', 'PageUp', 'PageDown', 'Home', 'End'];

function scrollerAround(element: Element | null): HTMLElement | undefined {
  for (let at = element; at; at = at.parentElement) {
    const scrolls = at.scrollHeight > at.clientHeight && /auto|scroll/.test(getComputedStyle(at).overflowY);
    if (scrolls) return at as HTMLElement;
  }
}

function mainScroller() {
  const { left, top, width, height } = frame();
  return scrollerAround(document.elementFromPoint(left + width / 2, top + height / 2));
}

function onKeyDown({ key, target, defaultPrevented }: KeyboardEvent) {
  const focused = target as HTMLElement;
  const scrolls = SCROLL_KEYS.includes(key) || (key === ' ' && focused === document.body);
  if (!scrolls || defaultPrevented || focused.matches('input, textarea') || scrollerAround(focused)) return;
  const scroller = mainScroller();
  // The browser scrolls what has the focus once this event is over.
  if (scroller) focusQuietly(scroller);
}

function onWheel({ target, deltaY }: WheelEvent) {
  if (target === document.documentElement) mainScroller()?.scrollBy(0, deltaY);
}

/** Keys, and the wheel beside the frame, scroll the list in the middle of the app. */
export function scrollFromAnywhere() {
  window.addEventListener('keydown', onKeyDown);
  window.addEventListener('wheel', onWheel, { passive: true });
}
