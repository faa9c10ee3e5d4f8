import type { ViewProps } from 'react-native';
import type { FingerListeners } from './eachFingerTypes';
import { TAKES_TOUCHES } from './touches';

/** A mouse tells of no touches, so here it is the responder that hears of both. */
export const eachFinger = ({ first, down, move, up, cancel }: FingerListeners): ViewProps => ({
  ...TAKES_TOUCHES,
  onResponderGrant: first,
  onResponderStart: down,
  onResponderMove: move,
  // The last one may also have been taken away by the system.
  onResponderEnd: (event) => event.nativeEvent.touches.length > 0 && up?.(event),
  onResponderRelease: up,
  onResponderTerminate: cancel,
});
