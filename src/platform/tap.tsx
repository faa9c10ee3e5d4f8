import type { ReactNode, Ref } from 'react';
import { Pressable, type StyleProp, type View, type ViewStyle } from 'react-native';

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

/** A touchable as light as can be, for rows that are drawn by the hundred. */
export const Tap = ({ label, margin, style, pressedStyle, ...props }: TapProps) => (
  <Pressable
    {...props}
    aria-label={label}
    hitSlop={margin}
    style={pressedStyle ? ({ pressed }) => [style, pressed && pressedStyle] : style}
  />
);
