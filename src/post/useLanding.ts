import { type RefObject, useEffect, useRef, useState } from 'react';
import type { LayoutChangeEvent, NativeScrollEvent, ScrollView, View } from 'react-native';

/**
 * Opens the page at the focused post, under the earlier parts of its chain, if it `lands` there. It stays there while
 * those change their height, until the reader scrolls.
 */
export function useLanding(scroller: RefObject<ScrollView | null>, viewport: number, lands: boolean) {
  const [focusedTop, setFocusedTop] = useState(0);
  const earlier = useRef<View>(null);
  const readerScrolled = useRef(false);
  // Browsers tell of no drag, so any place that the page has not come to by itself is the reader's own.
  const ownPlaces = useRef([0]);
  useEffect(() => {
    if (!lands || viewport === 0) return;
    const frame = requestAnimationFrame(() => {
      if (readerScrolled.current) return;
      ownPlaces.current.push(focusedTop);
      scroller.current?.scrollTo({ y: focusedTop, animated: false });
    });
    return () => cancelAnimationFrame(frame);
  }, [scroller, lands, viewport, focusedTop]);

  return {
    /** Where the focused post begins. */
    top: focusedTop,
    /** Both for all that stands above the focused post: a browser reports a view's new size, but not its new place. */
    earlier,
    onEarlierLayout: ({ nativeEvent }: LayoutChangeEvent) => setFocusedTop(nativeEvent.layout.height),
    onDrag() {
      readerScrolled.current = true;
    },
    onScroll({ contentOffset: { y } }: NativeScrollEvent) {
      if (readerScrolled.current) return;
      const isHere = (place: number) => Math.abs(place - y) <= 2;
      // Where a photo has come above, a browser stays at the post by itself, and only then tells of the new height.
      const top = earlier.current?.getBoundingClientRect().height ?? 0;
      if (isHere(top)) ownPlaces.current.push(top);
      else readerScrolled.current = !ownPlaces.current.some(isHere);
    },
  };
}
