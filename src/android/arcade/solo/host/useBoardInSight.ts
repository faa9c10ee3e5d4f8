import { useRef } from 'react';
import { useWindowDimensions, type ViewProps } from 'react-native';
import { usePageScroll } from '../../table/screen/usePageScroll';
import { ROOMY_WINDOW } from './game';

/** Moves a low page as far as the board's top, so that its controls show. From the first touch on it stays put. */
export function useBoardInSight() {
  const { page, column, show } = usePageScroll();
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
  return { page, column, show, roomy, board };
}
