import { type RefObject, useEffect, useRef, useState } from 'react';
import type { NativeScrollEvent, ScrollView, View } from 'react-native';
import { useLatest } from '@/core/latest';

const HIGHLIGHT_TIME = 3000;
const LAYOUT_SETTLES = 50;
const ROOM_ABOVE = 120;

/** Scrolls to the comment that a link has named, and marks it for a while, or to the one that was just written. */
export function useSoughtComment(scroller: RefObject<ScrollView | null>, viewport: number) {
  const row = useRef<View>(null);
  const offset = useRef(0);
  const isTaken = useRef(false);
  const [sought, setSought] = useState<{ id: string; isLinked: boolean }>();
  const [highlighted, setHighlighted] = useState<string>();
  const goTo = useLatest((_x: number, y: number, _width: number, height: number) => {
    const isInSight = y >= offset.current && y + height <= offset.current + viewport;
    // A comment just written need not move the page under its writer.
    if (sought?.isLinked || !isInSight) scroller.current?.scrollTo({ y: Math.max(0, y - ROOM_ABOVE) });
  });
  useEffect(() => {
    if (!sought) return;
    setHighlighted(sought.isLinked ? sought.id : undefined);
    const timers = [
      setTimeout(() => row.current?.measure(goTo), LAYOUT_SETTLES),
      setTimeout(() => setHighlighted(undefined), HIGHLIGHT_TIME),
    ];
    return () => timers.forEach(clearTimeout);
  }, [sought, goTo]);

  const takeOver = () => {
    isTaken.current = true;
  };

  return {
    /** For the comment, which lies directly in the scroller. */
    row,
    highlighted,
    /** Once for each comment, when it has been laid out. */
    bringIntoSight: (id: string, isLinked: boolean) =>
      setSought((held) => (held?.id === id ? held : { id, isLinked })),
    onScroll({ contentOffset }: NativeScrollEvent) {
      offset.current = contentOffset.y;
    },
    /**
     * For the scroller. Photos that come above the comment would push it out of sight: while it is marked the page goes
     * after it, until a finger or a wheel takes over.
     */
    following: {
      onContentSizeChange() {
        if (highlighted && !isTaken.current) row.current?.measure(goTo);
      },
      onTouchStart: takeOver,
      onWheel: takeOver,
    },
  };
}

export type SoughtComment = ReturnType<typeof useSoughtComment>;
