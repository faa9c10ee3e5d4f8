import { useRef, useState } from 'react';
import { type NativeScrollEvent, useWindowDimensions } from 'react-native';

const SHORTEST_COMMENT = 56;

/** How many comments are drawn. Hundreds would hold up the first sight of the post: they come a windowful at a time. */
export function useDrawnComments(count: number) {
  const windowful = Math.ceil(useWindowDimensions().height / SHORTEST_COMMENT);
  const [drawn, setDrawn] = useState(windowful);
  const grewAt = useRef(0);

  function onScroll({ contentOffset, contentSize, layoutMeasurement }: NativeScrollEvent) {
    const isEndNear = contentSize.height - contentOffset.y < 3 * layoutMeasurement.height;
    // One more than there are, so that the next comment finds its place drawn.
    if (!isEndNear || drawn > count || grewAt.current === contentSize.height) return;
    grewAt.current = contentSize.height;
    setDrawn(drawn + windowful);
  }

  return { drawn, onScroll };
}
