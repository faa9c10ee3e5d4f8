import { Pressable } from 'react-native';
import type { TapProps } from './tapTypes';

/** A touchable as light as can be, for rows that are drawn by the hundred. */
export const Tap = ({ label, margin, style, pressedStyle, ...props }: TapProps) => (
  <Pressable
    {...props}
    aria-label={label}
    hitSlop={margin}
    style={pressedStyle ? ({ pressed }) => [style, pressed && pressedStyle] : style}
  />
);
