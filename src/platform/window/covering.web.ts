import { type RefObject, useLayoutEffect, useState } from 'react';

interface Layer {
  covers: readonly HTMLElement[];
  /** What had the focus before it, the nearest first. */
  openers: readonly HTMLElement[];
}

const layers = new Map<HTMLElement, Layer>();
let inert = new Set<HTMLElement>();
/** The openers of a layer that is just closing. */
let returning: readonly HTMLElement[] = [];

function markCovered() {
  for (const element of inert) element.inert = false;
  inert = new Set();
  for (const { covers } of layers.values()) {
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

/** A menu is entered at its first entry, from where the arrow keys go on. */
function enter(layer: HTMLElement) {
  const entry = layer.querySelector<HTMLElement>("[role=menu] [role=menuitem][tabindex='0']");
  if (entry) entry.focus({ preventScroll: true });
  else focusQuietly(layer);
}

/** A menu closes as its choice opens the next layer: after that one, the focus goes back to what opened the menu. */
function openersNow(): readonly HTMLElement[] {
  const focused = (document.activeElement ?? document.body) as HTMLElement;
  const around = [...layers].reverse().filter(([view]) => view.contains(focused));
  const before = [focused, ...around.flatMap(([, { openers }]) => openers), ...returning];
  return before.filter((element) => element !== document.body);
}

/**
 * The view takes the focus, and its siblings are out of reach of keys and screen readers. `holder` selects the
 * ancestor whose siblings are meant instead; without one (null) all stay in reach. In the end the focus goes back to
 * where it came from.
 */
export function useCovering(view: RefObject<HTMLElement | null>, holder: string | null = '*') {
  // Read while drawing: by the time of an effect, a field inside may have taken the focus.
  const [openers] = useState(openersNow);

  useLayoutEffect(() => {
    const shown = view.current;
    if (!shown) return;
    const element = holder ? shown.closest<HTMLElement>(holder) : null;
    const siblings = [...(element?.parentElement?.children ?? [])] as HTMLElement[];
    // Of two layers that open at the same moment the second lies above: covering each other, neither would take a tap.
    const below =
      element?.parentElement === document.body ? siblings.slice(0, siblings.indexOf(element)) : siblings;
    const covers = below.filter((sibling) => sibling !== element);
    layers.set(shown, { covers, openers });
    markCovered();
    if (!shown.contains(document.activeElement)) enter(shown);
    const giveBack = () => {
      returning = [];
      const focused = document.activeElement;
      if (focused !== document.body && !shown.contains(focused)) return;
      openers.find((opener) => opener.isConnected)?.focus({ preventScroll: true });
    };
    return () => {
      layers.delete(shown);
      markCovered();
      returning = openers;
      // After React's commit, which puts the focus back to where it was before it.
      queueMicrotask(giveBack);
    };
  }, [view, holder, openers]);
}
