import { useRef } from 'react';
import type { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useLatest } from '@/core/latest';
import { whenLifted } from '@/platform/touch/lifted';

const ROOM_BELOW = 8;

/** Moves the page for the player: `by` at once and unseen, `show` as far as a view's lower edge needs. */
export function usePageScroll() {
  const page = useRef<ScrollView>(null);
  const column = useRef<View>(null);
  const { bottom: inset } = useSafeAreaInsets();

  function by(points: number, animated = false) {
    const seen = page.current?.getNativeScrollRef();
    if (!points || !seen || !column.current) return;
    const scrolled = seen.getBoundingClientRect().top - column.current.getBoundingClientRect().top;
    page.current?.scrollTo({ y: Math.max(0, scrolled + points), animated });
  }

  /** What would still show of a row that `edge` cuts, among those around the view: half a row looks broken. */
  function leftOver(edge: number, view: View): number {
    for (let row: View['parentElement'] = view; row && row !== column.current; row = row.parentElement) {
      for (const other of row.parentElement?.children ?? []) {
        const { top, bottom } = other.getBoundingClientRect();
        if (other !== row && top < edge && bottom > edge) return bottom - edge;
      }
    }
    return 0;
  }

  function show(view: View | null) {
    const seen = page.current?.getNativeScrollRef();
    if (!view || !seen) return;
    const { top, bottom } = seen.getBoundingClientRect();
    const hidden = view.getBoundingClientRect().bottom - (bottom - inset - ROOM_BELOW);
    if (hidden > 0) by(hidden + leftOver(top + hidden, view), true);
  }

  return {
    page,
    column,
    by: useLatest(by),
    show: useLatest((view: View | null) => whenLifted(() => show(view))),
    showTop: useLatest(() => whenLifted(() => page.current?.scrollTo({ y: 0 }))),
    showEnd: useLatest(() => whenLifted(() => page.current?.scrollToEnd())),
  };
}

export type PageScroll = ReturnType<typeof usePageScroll>;
