import { useLayoutEffect, useRef } from 'react';
import type { LayoutChangeEvent, View } from 'react-native';
import type { Size } from '../geometryTypes';

/**
 * For a view by whose size something is drawn: `tell` hears of it before the first frame, and whenever it changes. With
 * `onLayout` alone, what is drawn would be seen to jump.
 */
export function useMeasured(tell: (size: Size) => void) {
  const ref = useRef<View>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: whatever changes later comes with the layout.
  useLayoutEffect(() => {
    if (ref.current) tell(ref.current.getBoundingClientRect());
  }, []);
  return { ref, onLayout: ({ nativeEvent }: LayoutChangeEvent) => tell(nativeEvent.layout) };
}
