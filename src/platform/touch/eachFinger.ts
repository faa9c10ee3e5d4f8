import type { ViewProps } from 'react-native';
import type { FingerListeners } from './eachFingerTypes';
import { TAKES_TOUCHES } from './touches';

/**
 * For a view that follows fingers one by one. A phone takes the responder's part from it as soon as any of them lifts, so
 * that serves only to keep the phone's own scroller off.
 */
export const eachFinger = ({ first, down, move, up, cancel }: FingerListeners): ViewProps => ({
  ...TAKES_TOUCHES,
  onMoveShouldSetResponder: () => true,
  onResponderGrant: () => true,
  onTouchStart(event) {
    if (event.nativeEvent.touches.length === 1) first?.(event);
    down?.(event);
  },
  onTouchMove: move,
  onTouchEnd: up,
  onTouchCancel: cancel,
});
