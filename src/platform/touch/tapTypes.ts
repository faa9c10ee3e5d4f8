import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface TapProps {
  /** Without a role the area answers taps but is no control of its own: its texts speak for it. */
  role?: 'button' | 'link';
  label?: string;
  disabled?: boolean;
  onPress?: () => void;
  /** In place of `onPress`: is told where in the window the touched area lies. */
  onPressAt?: (area: { x: number; y: number; width: number; height: number }) => void;
  onLongPress?: () => void;
  /** Widens the touch area on every side. */
  margin?: number;
  style?: StyleProp<ViewStyle>;
  pressedStyle?: ViewStyle;
  children?: ReactNode;
}
