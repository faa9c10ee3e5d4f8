import { createContext, useContext, useLayoutEffect, useRef } from 'react';
import type { View } from 'react-native';

/** Moves what scrolls around by so many points, at once. */
export const ScrollBy = createContext<(distance: number) => void>(() => {});

/**
 * For a button that makes what stands above it grow or shrink: whatever it does by `holding` changes `state`, and the
 * button stays under the finger meanwhile.
 */
export function useHeldInPlace(state: unknown) {
  const scrollBy = useContext(ScrollBy);
  const view = useRef<View>(null);
  const heldAt = useRef<number>(undefined);
  const top = () => view.current?.getBoundingClientRect().top ?? 0;
  // biome-ignore lint/correctness/useExhaustiveDependencies: another state has moved it
  useLayoutEffect(() => {
    const before = heldAt.current;
    heldAt.current = undefined;
    if (before === undefined) return;
    // Laid out now, a browser says before the next frame how far a page that has become lower is still scrolled. And a
    // phone can scroll to what has been added only then.
    top();
    requestAnimationFrame(() => scrollBy(top() - before));
  }, [state, scrollBy]);
  const holding =
    <Chosen extends unknown[]>(act: (...chosen: Chosen) => void) =>
    (...chosen: Chosen) => {
      heldAt.current = top();
      act(...chosen);
    };
  return { view, holding };
}
