/*
 * Fades a view by a CSS animation that the browser runs, without timers or effects here.
 */
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';

export interface PulseProps {
  active: boolean;
  low: number;
  duration: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

export function Pulse({ active, low, duration, style, children }: PulseProps) {
  // Every second pass runs backwards: a duration of 800 makes a whole breath of 1600 ms.
  const breathing = active && {
    animationKeyframes: { from: { opacity: 1 }, to: { opacity: low } },
    animationDuration: `${duration}ms`,
    animationDirection: 'alternate',
    animationIterationCount: 'infinite',
    animationTimingFunction: 'ease-in-out',
  };
  return <View style={[style, breathing as ViewStyle]}>{children}</View>;
}
