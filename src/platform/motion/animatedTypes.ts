import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

/** What the animation thread can change; turns are in degrees. */
export interface Pose {
  opacity?: number;
  x?: number;
  /** In points, or as a share of the view's own height. */
  y?: number | `${number}%`;
  scale?: number;
  rotate?: number;
}

export interface KeyFrame extends Pose {
  /** Share of the whole time. */
  at: number;
}

export type Ease = 'linear' | 'ease' | 'ease-in-out' | readonly [number, number, number, number];

export interface KeyframesProps {
  /** From 0 to 1. Keep the list outside the component: another list starts the animation anew. */
  frames: readonly KeyFrame[];
  /** In milliseconds. */
  duration: number;
  /** Between one frame and the next. */
  ease?: Ease;
  repeat?: boolean;
  /** Begins this many milliseconds into the frames. */
  skip?: number;
  /** While false the view stands as its style says. */
  running: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

export interface GlideProps {
  to: Pose;
  /** 0 jumps. */
  duration: number;
  ease?: Ease;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}
