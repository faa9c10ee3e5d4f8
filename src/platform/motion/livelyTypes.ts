import type { ViewProps } from 'react-native';

/** Durations are in milliseconds. */
export interface Entering {
  /** "zoom" grows from nothing, "drop" fades in while it moves down into place. */
  kind: 'zoom' | 'drop';
  duration: number;
}

export interface LivelyProps extends ViewProps {
  entering?: Entering;
  /** Shrinks to nothing when it is taken away. */
  exiting?: { duration: number };
  /** Moves evenly to a new place or size that the layout gives it. */
  layout?: { duration: number; ease?: 'linear' | 'ease-in-out' };
}
