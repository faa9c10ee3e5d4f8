import { type RefObject, useLayoutEffect, useState } from 'react';

/** What each open layer covers. */
const layers = new Set<HTMLElement[]>();
let inert = new Set<HTMLElement>();

function markCovered() {
  for (const element of inert) element.inert = false;
  inert = new Set();
  for (const covers of layers) {
    for (const covered of covers) inert.add(covered);
  }
  for (const element of inert) element.inert = true;
}

/** Focus for what is no control: the keys start from there, and no ring is drawn. */
export function focusQuietly(element: HTMLElement) {
  element.tabIndex = -1;
  element.style.outline = 'none';
  element.focus({ preventScroll: true });
}

/**
 * The view takes the focus, and its siblings are out of reach of keys and screen readers. `holder` selects the
 * ancestor whose siblings are meant instead. In the end the focus goes back to where it came from.
 */
export function useCovering(view: RefObject<HTMLElement | null>, holder = '*') {
  // Read while drawing: by the time of an effect, a field inside may have taken the focus.
  const [opener] = useState(() => document.activeElement as HTMLElement | null);

  useLayoutEffect(() => {
    const shown = view.current;
    const element = shown?.closest<HTMLElement>(holder);
    if (!shown || !element?.parentElement) return;
    const siblings = [...element.parentElement.children] as HTMLElement[];
    const covers = siblings.filter((sibling) => sibling !== element);
    layers.add(covers);
    markCovered();
    if (!shown.contains(document.activeElement)) focusQuietly(shown);
    const giveBack = () => {
      const focused = document.activeElement;
      if (focused === document.body || shown.contains(focused)) opener?.focus({ preventScroll: true });
    };
    return () => {
      layers.delete(covers);
      markCovered();
      // After React's commit, which puts the focus back to where it was before it.
      queueMicrotask(giveBack);
    };
  }, [view, holder, opener]);
}
