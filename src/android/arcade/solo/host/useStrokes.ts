import { useRef } from 'react';
import type { GestureResponderEvent, NativeTouchEvent, ViewProps } from 'react-native';
import type { Point } from '@/platform/geometryTypes';
import { eachFinger } from '@/platform/touch/eachFinger';
import { HELD_AT_THE_EDGE } from '@/platform/touch/touches';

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

  function down({ nativeEvent }: GestureResponderEvent) {
    const { identifier, pageX, pageY, locationX, locationY } = nativeEvent;
    // Of a later one a phone may tell its place in something else.
    if (fingers.size === 0 || nativeEvent.touches.length === 1) {
      corner.current = { x: pageX - locationX, y: pageY - locationY };
      fingers.clear();
    }
    const { x, y } = placeOf(nativeEvent);
    if (x < 0 || y < 0 || x > size.current.width || y > size.current.height) return;
    fingers.set(identifier, { x, y });
  }

  function up({ nativeEvent }: GestureResponderEvent) {
    const from = fingers.get(nativeEvent.identifier);
    fingers.delete(nativeEvent.identifier);
    if (from) onStroke(from, placeOf(nativeEvent));
  }

  return {
    ...eachFinger({ down, up }),
    ...HELD_AT_THE_EDGE,
    onLayout({ nativeEvent }) {
      size.current = nativeEvent.layout;
    },
  };
}
