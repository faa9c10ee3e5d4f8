import { useRef } from 'react';
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent, ScrollView } from 'react-native';

const NEAR_END = 40;

/**
 * Keeps the newest in sight where messages are added at the end, also over the keyboard. Whoever reads further up stays
 * there.
 */
export function useNewestInSight() {
  const list = useRef<ScrollView>(null);
  const seen = useRef({ isEnd: true, top: 0, height: 0 }).current;
  function stay() {
    if (seen.isEnd) list.current?.scrollToEnd({ animated: false });
  }
  return {
    list,
    /** For whoever writes from further up: what is added next is theirs. */
    follow() {
      seen.isEnd = true;
    },
    scrolling: {
      scrollEventThrottle: 16,
      onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
        const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
        const isNear = contentSize.height - contentOffset.y - layoutMeasurement.height < NEAR_END;
        // Only a reader scrolls up. A new message, or the keyboard, moves the end away from under them.
        if (isNear || contentOffset.y < seen.top) seen.isEnd = isNear;
        seen.top = contentOffset.y;
      },
      onContentSizeChange: stay,
      /** The keyboard takes its room from above: the message that is answered stays in sight. */
      onLayout({ nativeEvent: { layout } }: LayoutChangeEvent) {
        const taken = seen.height - layout.height;
        seen.height = layout.height;
        if (taken <= 0) return;
        if (seen.isEnd) return stay();
        seen.top += taken;
        list.current?.scrollTo({ y: seen.top, animated: false });
      },
    },
  };
}
