import { useRef } from 'react';
import { type ScrollView, useWindowDimensions, type ViewProps } from 'react-native';

/** In a lower window a game may not fit under the score, and even a still page has to scroll. */
const ROOMY_WINDOW = 760;

/** Moves a low page as far as the board's top, so that its controls show. From the first touch on it stays put. */
export function useBoardInSight() {
  const page = useRef<ScrollView>(null);
  const touched = useRef(false);
  const roomy = useWindowDimensions().height >= ROOMY_WINDOW;
  const board: ViewProps = {
    onLayout({ nativeEvent }) {
      if (!roomy && !touched.current) page.current?.scrollTo({ y: nativeEvent.layout.y, animated: false });
    },
    onStartShouldSetResponderCapture() {
      touched.current = true;
      return false;
    },
  };
  return { page, roomy, board };
}
