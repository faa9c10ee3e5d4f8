import type { GestureResponderEvent, NativeTouchEvent, ViewStyle } from 'react-native';
import type { Point } from '../geometryTypes';

/** Where a finger was, and when. */
export interface Touch extends Point {
  time: number;
}

export const distance = (one: Point, other: Point): number => Math.hypot(one.x - other.x, one.y - other.y);

export const touchOf = ({ nativeEvent }: GestureResponderEvent): Touch => ({
  x: nativeEvent.pageX,
  y: nativeEvent.pageY,
  time: nativeEvent.timestamp,
});

/** Where one of several fingers is now. A phone tells the moves of all in one event, whose own place is the last one's. */
export const fingerOf = (
  { nativeEvent: { touches } }: GestureResponderEvent,
  finger?: string,
): NativeTouchEvent | undefined => touches.find(({ identifier }) => identifier === finger);

/** Whether it is a computer's mouse that moves: it marks words by what would be a finger's swipe. */
export const isOfMouse = ({ nativeEvent }: GestureResponderEvent): boolean =>
  (nativeEvent as { type?: string }).type === 'mousemove';

/** How far two fingers are apart; null with fewer. */
export function spreadOf({ nativeEvent: { touches } }: GestureResponderEvent): number | null {
  if (touches.length < 2) return null;
  return Math.hypot(touches[0].pageX - touches[1].pageX, touches[0].pageY - touches[1].pageY);
}

/** For a view that takes every touch that begins on it, and keeps it to the end. */
export const TAKES_TOUCHES = {
  onStartShouldSetResponder: () => true,
  onResponderTerminationRequest: () => false,
};

/**
 * For a board that fingers play on all the time. The hand that holds a phone touches its edge, and whoever has the first
 * finger gets all later ones too: so it begins at the edge, where it has nothing else to do with them.
 */
export const HELD_AT_THE_EDGE = { hitSlop: { left: 16, right: 16 } };

/** Its style: a browser would scroll, zoom or select by the same fingers. */
export const OWN_GESTURES = { touchAction: 'none', userSelect: 'none' } as ViewStyle;

/** The style of a view that is swiped sideways: a browser would take the next swipe for more of its own fling. */
export const OWN_SIDE_SWIPES = { touchAction: 'pan-y pinch-zoom' } as ViewStyle;
