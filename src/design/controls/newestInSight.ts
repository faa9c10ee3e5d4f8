import { useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, ScrollView } from 'react-native';

const NEAR_END = 40;

/** Keeps the newest in sight where messages are added at the end. Whoever reads further up stays there. */
export function useNewestInSight() {
  const list = useRef<ScrollView>(null);
  const isAtEnd = useRef(true);
  return {
    list,
    /** For whoever writes from further up: what is added next is theirs. */
    follow() {
      isAtEnd.current = true;
    },
    scrolling: {
      scrollEventThrottle: 16,
      onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
        const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
        isAtEnd.current = contentSize.height - contentOffset.y - layoutMeasurement.height < NEAR_END;
      },
      onContentSizeChange() {
        if (isAtEnd.current) list.current?.scrollToEnd({ animated: false });
      },
    },
  };
}
