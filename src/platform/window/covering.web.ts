import { type RefObject, useLayoutEffect, useMemo } from 'react';

interface Layer {
  element: HTMLElement;
  covers: HTMLElement[];
}

const layers = new Set<Layer>();
let inert = new Set<HTMLElement>();

function markCovered() {
  for (const element of inert) element.inert = false;
  inert = new Set();
  for (const { element, covers } of layers) {
    for (const covered of covers) inert.add(covered);
    // A closed dialog waits in the page, where an earlier one may have covered it.
    inert.delete(element);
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
 * While `open`, the view has the focus and its siblings are out of reach of keys and screen readers. `holder`
 * selects the ancestor whose siblings are meant instead. The focus goes back to where it came from.
 */
export function useCovering(view: RefObject<HTMLElement | null>, open: boolean, holder = '*') {
  // Read while drawing: by the time of an effect, a field inside may have taken the focus.
  const opener = useMemo(() => (open ? (document.activeElement as HTMLElement | null) : null), [open]);

  useLayoutEffect(() => {
    const shown = view.current;
    const element = shown?.closest<HTMLElement>(holder);
    if (!open || !shown || !element?.parentElement) return;
    const siblings = [...element.parentElement.children] as HTMLElement[];
    const layer = { element, covers: siblings.filter((sibling) => sibling !== element) };
    layers.add(layer);
    markCovered();
    if (!shown.contains(document.activeElement)) focusQuietly(shown);
    const giveBack = () => {
      const focused = document.activeElement;
      if (focused === document.body || shown.contains(focused)) opener?.focus({ preventScroll: true });
    };
    return () => {
      layers.delete(layer);
      markCovered();
      // After React's commit, which puts the focus back to where it was before it.
      queueMicrotask(giveBack);
    };
  }, [view, open, holder, opener]);
}
