import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface PulseProps {
  /** Fades between full and this opacity while true. */
  active: boolean;
  low: number;
  /** One way, in milliseconds. */
  duration: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

export interface RiseProps {
  /** How far below its place it starts. */
  distance: number;
  duration: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}
