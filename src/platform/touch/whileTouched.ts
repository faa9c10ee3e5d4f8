import type { ViewProps } from 'react-native';

/** For a view: hears of every finger that comes, and when the last one has gone. */
export const whileTouched = (touched: () => void, lifted: () => void): ViewProps => ({
  onTouchStart: touched,
  onTouchEnd: ({ nativeEvent }) => {
    if (nativeEvent.touches.length === 0) lifted();
  },
  onTouchCancel: lifted,
});
