import type { GestureResponderEvent } from 'react-native';

type Listener = (event: GestureResponderEvent) => void;

export interface FingerListeners {
  /** A finger has come, and no other is on the view. One may rest beside it, such as the thumb that holds the phone. */
  first?: Listener;
  /** A finger has come. On a phone it may lie outside: whoever has the first one is told of all. */
  down?: Listener;
  move?: Listener;
  /** A finger has lifted; may be told twice. */
  up?: Listener;
  cancel?: Listener;
}
