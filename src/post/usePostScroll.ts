import { useEffect, useRef, useState } from 'react';
import {
  type LayoutChangeEvent,
  type ScrollView,
  type ScrollViewProps,
  useWindowDimensions,
  type View,
} from 'react-native';
import { useLatest } from '@/core/latest';

const HIGHLIGHT_TIME = 3000;
const LAYOUT_SETTLES = 50;
const ABOVE_SOUGHT = 120;
const SHORTEST_COMMENT = 56;

/**
 * Where the post's page stands. With `lands` it opens at the focused post, under the earlier parts of its chain, and
 * stays there while those change their height, until the reader scrolls.
 */
export function usePostScroll(lands: boolean, commentCount: number) {
  const scroller = useRef<ScrollView>(null);
  const content = useRef<View>(null);
  const soughtRow = useRef<View>(null);
  const offset = useRef(0);
  const [viewport, setViewport] = useState(0);
  const [focusedTop, setFocusedTop] = useState(0);

  // Browsers tell of no drag, so any place that was not asked for here is the reader's own.
  const askedFor = useRef([0]);
  const dragged = useRef(false);
  useEffect(() => {
    if (!lands || viewport === 0) return;
    const frame = requestAnimationFrame(() => {
      if (dragged.current) return;
      askedFor.current.push(focusedTop);
      scroller.current?.scrollTo({ y: focusedTop, animated: false });
    });
    return () => cancelAnimationFrame(frame);
  }, [lands, viewport, focusedTop]);

  const [sought, setSought] = useState<{ id: string; isLinked: boolean }>();
  const [highlighted, setHighlighted] = useState<string>();
  const goTo = useLatest((_x: number, y: number, _width: number, height: number) => {
    const isInSight = y >= offset.current && y + height <= offset.current + viewport;
    // What somebody has just written need not move the page under them.
    if (sought?.isLinked || !isInSight) scroller.current?.scrollTo({ y: Math.max(0, y - ABOVE_SOUGHT) });
  });
  useEffect(() => {
    if (!sought) return;
    setHighlighted(sought.isLinked ? sought.id : undefined);
    const timers = [
      setTimeout(
        () => content.current && soughtRow.current?.measureLayout(content.current, goTo),
        LAYOUT_SETTLES,
      ),
      setTimeout(() => setHighlighted(undefined), HIGHLIGHT_TIME),
    ];
    return () => timers.forEach(clearTimeout);
  }, [sought, goTo]);

  // Hundreds of comments would hold up the first sight of the post: they come a windowful at a time.
  const windowful = Math.ceil(useWindowDimensions().height / SHORTEST_COMMENT);
  const [drawnComments, setDrawnComments] = useState(windowful);
  const grewAt = useRef(0);

  const scrollerProps: ScrollViewProps = {
    scrollEventThrottle: 32,
    onLayout: ({ nativeEvent }) => setViewport(nativeEvent.layout.height),
    onScrollBeginDrag() {
      dragged.current = true;
    },
    onScroll({ nativeEvent: { contentOffset, contentSize, layoutMeasurement } }) {
      offset.current = contentOffset.y;
      if (askedFor.current.every((y) => Math.abs(y - contentOffset.y) > 2)) dragged.current = true;
      const isEndNear = contentSize.height - contentOffset.y < 3 * layoutMeasurement.height;
      // One more than there are, so that the next comment finds its place drawn.
      if (!isEndNear || drawnComments > commentCount || grewAt.current === contentSize.height) return;
      grewAt.current = contentSize.height;
      setDrawnComments(drawnComments + windowful);
    },
  };

  return {
    scroller,
    scrollerProps,
    content,
    viewport,
    /** For all that stands above the focused post: a browser reports a view's new size, but not its new place. */
    onEarlierLayout: ({ nativeEvent }: LayoutChangeEvent) => setFocusedTop(nativeEvent.layout.height),
    drawnComments,
    soughtRow,
    /** Once for each comment, when it has been laid out: one that a link has named is also marked for a while. */
    bringIntoSight: (id: string, isLinked: boolean) =>
      setSought((held) => (held?.id === id ? held : { id, isLinked })),
    highlighted,
  };
}

export type PostScroll = ReturnType<typeof usePostScroll>;
