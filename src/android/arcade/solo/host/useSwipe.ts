import { useRef } from 'react';
import type { GestureResponderEvent, ViewProps } from 'react-native';
import type { Point } from '@/platform/geometryTypes';
import { TAKES_TOUCHES } from '@/platform/touch/touches';
import type { Direction } from '../directions';
import { swipeOf } from './touches';

/** Each finger counts by itself: two thumbs take turns, and the next is often down before the last has lifted. */
export function useSwipe(
  onSwipe: (direction: Direction, at: Point) => void,
  onTap?: (at: Point) => void,
): ViewProps {
  const size = useRef({ width: 0, height: 0 });
  const corner = useRef({ x: 0, y: 0 });
  /** Where they came down. */
  const fingers = useRef(new Map<string, Point>()).current;

  function lift({ nativeEvent: { identifier, pageX, pageY } }: GestureResponderEvent) {
    const from = fingers.get(identifier);
    if (!from) return;
    fingers.delete(identifier);
    const at = { x: from.x - corner.current.x, y: from.y - corner.current.y };
    const direction = swipeOf(pageX - from.x, pageY - from.y);
    if (direction) onSwipe(direction, at);
    else onTap?.(at);
  }

  return {
    ...TAKES_TOUCHES,
    onLayout({ nativeEvent }) {
      size.current = nativeEvent.layout;
    },
    onResponderGrant({ nativeEvent: { locationX, locationY, pageX, pageY } }: GestureResponderEvent) {
      corner.current = { x: pageX - locationX, y: pageY - locationY };
      fingers.clear();
      // Keeps the phone's own scroller from taking the touch.
      return true;
    },
    onResponderStart({ nativeEvent: { identifier, pageX, pageY } }) {
      const [x, y] = [pageX - corner.current.x, pageY - corner.current.y];
      // A phone tells whoever has the first finger of all later ones, wherever they come down.
      if (x < 0 || y < 0 || x > size.current.width || y > size.current.height) return;
      fingers.set(identifier, { x: pageX, y: pageY });
    },
    onResponderEnd(event) {
      // The last one may also have been taken away by the system.
      if (event.nativeEvent.touches.length > 0) lift(event);
    },
    onResponderRelease: lift,
  };
}
