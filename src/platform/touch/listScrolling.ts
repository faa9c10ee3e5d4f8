import type { ScrollViewProps } from 'react-native';

/** A drag puts the keyboard away, a tap on a row leaves it, and the ends do not glow. */
export const LIST_SCROLLING: Pick<
  ScrollViewProps,
  'keyboardDismissMode' | 'keyboardShouldPersistTaps' | 'overScrollMode'
> = { keyboardDismissMode: 'on-drag', keyboardShouldPersistTaps: 'handled', overScrollMode: 'never' };

/** A phone scrolls what its keys or screen reader reach by itself. */
export const clearAbove = (_room?: number): object => ({});
