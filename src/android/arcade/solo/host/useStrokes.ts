import { useRef } from 'react';
import type { GestureResponderEvent, NativeTouchEvent, ViewProps } from 'react-native';
import type { Point } from '@/platform/geometryTypes';
import { HELD_AT_THE_EDGE, TAKES_TOUCHES } from '@/platform/touch/touches';

/**
 * Tells where on a board each finger came down and has lifted. Each counts by itself: two thumbs take turns, and the next is
 * often down before the last has gone.
 */
export function useStrokes(onStroke: (from: Point, to: Point) => void): ViewProps {
  const size = useRef({ width: 0, height: 0 });
  const corner = useRef({ x: 0, y: 0 });
  /** Where they came down. */
  const fingers = useRef(new Map<string, Point>()).current;

  const placeOf = ({ pageX, pageY }: NativeTouchEvent): Point => ({
    x: pageX - corner.current.x,
    y: pageY - corner.current.y,
  });

  function lift({ nativeEvent }: GestureResponderEvent) {
    const from = fingers.get(nativeEvent.identifier);
    fingers.delete(nativeEvent.identifier);
    if (from) onStroke(from, placeOf(nativeEvent));
  }

  return {
    ...TAKES_TOUCHES,
    ...HELD_AT_THE_EDGE,
    onLayout({ nativeEvent }) {
      size.current = nativeEvent.layout;
    },
    onResponderGrant({ nativeEvent: { locationX, locationY, pageX, pageY } }: GestureResponderEvent) {
      corner.current = { x: pageX - locationX, y: pageY - locationY };
      fingers.clear();
      // Keeps the phone's own scroller from taking the touch.
      return true;
    },
    onResponderStart({ nativeEvent }) {
      const { x, y } = placeOf(nativeEvent);
      // A phone tells whoever has the first finger of all later ones, wherever they come down.
      if (x < 0 || y < 0 || x > size.current.width || y > size.current.height) return;
      fingers.set(nativeEvent.identifier, { x, y });
    },
    onResponderEnd(event) {
      // The last one may also have been taken away by the system.
      if (event.nativeEvent.touches.length > 0) lift(event);
    },
    onResponderRelease: lift,
  };
}
