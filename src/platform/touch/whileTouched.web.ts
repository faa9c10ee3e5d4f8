import type { ViewProps } from 'react-native';

export function whileTouched(touched: () => void, lifted: () => void): ViewProps {
  const released = (event: Event) => {
    if ((event as TouchEvent).touches.length === 0) lifted();
  };
  const hearReleases = (from?: EventTarget) => {
    for (const end of ['touchend', 'touchcancel']) from?.addEventListener(end, released);
  };
  // The last finger to go may be one that came down beside the view.
  hearReleases(globalThis.document);
  return {
    onTouchStart({ nativeEvent }) {
      touched();
      // The release goes to the touched element, and rises no further once that has left the page.
      hearReleases(nativeEvent.target as unknown as HTMLElement);
    },
  };
}
