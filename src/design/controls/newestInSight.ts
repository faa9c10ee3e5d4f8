import { useRef } from 'react';
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent, ScrollView } from 'react-native';

const NEAR_END = 40;

/**
 * Keeps the newest in sight where messages are added at the end, also over the keyboard. Whoever reads further up stays
 * there.
 */
export function useNewestInSight() {
  const list = useRef<ScrollView>(null);
  const seen = useRef({ isEnd: true, top: 0, height: 0, content: 0 }).current;
  return {
    list,
    /** For whoever writes from further up: what is added next is theirs. */
    follow() {
      seen.isEnd = true;
    },
    scrolling: {
      scrollEventThrottle: 16,
      onScroll({
        nativeEvent: { contentOffset, layoutMeasurement },
      }: NativeSyntheticEvent<NativeScrollEvent>) {
        seen.top = contentOffset.y;
        // The event may know of a message already that is yet to be scrolled to.
        seen.isEnd = seen.content - seen.top - layoutMeasurement.height < NEAR_END;
      },
      onContentSizeChange(_width: number, height: number) {
        seen.content = height;
        if (seen.isEnd) list.current?.scrollToEnd({ animated: false });
      },
      /** The keyboard takes its room from above: the message that is answered stays in sight. */
      onLayout({ nativeEvent: { layout } }: LayoutChangeEvent) {
        if (layout.height < seen.height) {
          seen.top += seen.height - layout.height;
          list.current?.scrollTo({ y: seen.top, animated: false });
        }
        seen.height = layout.height;
      },
    },
  };
}
