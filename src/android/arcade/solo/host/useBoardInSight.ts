import { useRef } from 'react';
import { type ScrollView, useWindowDimensions, type ViewProps } from 'react-native';
import { ROOMY_WINDOW } from './game';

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
