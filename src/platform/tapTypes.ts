import type { ReactNode, Ref } from 'react';
import type { StyleProp, View, ViewStyle } from 'react-native';

export interface TapProps {
  ref?: Ref<View>;
  /** Without a role the area answers taps but is no control of its own: its texts speak for it. */
  role?: 'button' | 'link';
  label?: string;
  disabled?: boolean;
  onPress: () => void;
  /** Widens the touch area on every side. */
  margin?: number;
  style?: StyleProp<ViewStyle>;
  pressedStyle?: ViewStyle;
  children?: ReactNode;
}
