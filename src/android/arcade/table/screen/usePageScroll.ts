import { useRef } from 'react';
import type { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useLatest } from '@/core/latest';
import { whenLifted } from '@/platform/touch/lifted';

const ROOM_BELOW = 8;
/** Of anything larger a part is better than nothing. */
const MOST_LEFT = 64;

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

  /** What would still show of a row that `edge` cuts, in the view or around it: half a row looks broken. */
  function leftOver(edge: number, view: View): number {
    // A board's own rows lie below the frames that hold it.
    let innermost: NonNullable<View['parentElement']> = view;
    while (innermost.children.length === 1) innermost = innermost.children[0];
    const last = innermost.children[innermost.children.length - 1] ?? innermost;
    for (let row: View['parentElement'] = last; row && row !== column.current; row = row.parentElement) {
      for (const other of row.parentElement?.children ?? []) {
        const { top, bottom } = other.getBoundingClientRect();
        if (other !== row && top < edge && bottom > edge)
          return bottom - edge < MOST_LEFT ? bottom - edge : 0;
      }
    }
    return 0;
  }

  function show(view: View | null) {
    const seen = page.current?.getNativeScrollRef();
    if (!view || !seen) return;
    const { top, bottom } = seen.getBoundingClientRect();
    const hidden = Math.max(0, view.getBoundingClientRect().bottom - (bottom - inset - ROOM_BELOW));
    by(hidden + leftOver(top + hidden, view), true);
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
