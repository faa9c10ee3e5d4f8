import type { ViewProps } from 'react-native';

export function whileTouched(touched: () => void, lifted: () => void): ViewProps {
  const released = ({ touches }: TouchEvent) => {
    if (touches.length === 0) lifted();
  };
  return {
    onTouchStart({ nativeEvent }) {
      touched();
      // The release goes to the touched element, and rises no further once that has left the page.
      const element = nativeEvent.target as unknown as HTMLElement;
      for (const end of ['touchend', 'touchcancel'] as const) element.addEventListener(end, released);
    },
  };
}
