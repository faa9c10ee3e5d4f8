import { type RefObject, useEffect, useRef, useState } from 'react';
import type { LayoutChangeEvent, NativeScrollEvent, ScrollView } from 'react-native';

/**
 * Opens the page at the focused post, under the earlier parts of its chain, if it `lands` there. It stays there while
 * those change their height, until the reader scrolls.
 */
export function useLanding(scroller: RefObject<ScrollView | null>, viewport: number, lands: boolean) {
  const [focusedTop, setFocusedTop] = useState(0);
  const readerScrolled = useRef(false);
  // Browsers tell of no drag, so any place that was not asked for here is the reader's own.
  const askedFor = useRef([0]);
  useEffect(() => {
    if (!lands || viewport === 0) return;
    const frame = requestAnimationFrame(() => {
      if (readerScrolled.current) return;
      askedFor.current.push(focusedTop);
      scroller.current?.scrollTo({ y: focusedTop, animated: false });
    });
    return () => cancelAnimationFrame(frame);
  }, [scroller, lands, viewport, focusedTop]);

  return {
    /** Where the focused post begins. */
    top: focusedTop,
    /** For all that stands above the focused post: a browser reports a view's new size, but not its new place. */
    onEarlierLayout: ({ nativeEvent }: LayoutChangeEvent) => setFocusedTop(nativeEvent.layout.height),
    onDrag() {
      readerScrolled.current = true;
    },
    onScroll({ contentOffset }: NativeScrollEvent) {
      if (askedFor.current.every((y) => Math.abs(y - contentOffset.y) > 2)) readerScrolled.current = true;
    },
  };
}
