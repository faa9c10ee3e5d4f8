/*
 * Both movements are CSS key frames handed over as styles, so no script runs for each frame.
 * `Pulse` goes on while it is active, and `Rise` plays once.
 */
import { View, type ViewStyle } from 'react-native';
import type { PulseProps, RiseProps } from './motionTypes';

export function Pulse({ active, low, duration, style, children }: PulseProps) {
  // Every second run goes backwards: with a `duration` of 800, a fade down and up again takes 1600
  // milliseconds.
  const breathing = active && {
    animationKeyframes: { from: { opacity: 1 }, to: { opacity: low } },
    animationDuration: `${duration}ms`,
    animationDirection: 'alternate',
    animationIterationCount: 'infinite',
    animationTimingFunction: 'ease-in-out',
  };
  return <View style={[style, breathing as ViewStyle]}>{children}</View>;
}

export function Rise({ distance, duration, style, children }: RiseProps) {
  const rising = {
    animationKeyframes: {
      from: { transform: `translateY(${distance}px)` },
      to: { transform: 'translateY(0px)' },
    },
    animationDuration: `${duration}ms`,
    animationTimingFunction: 'cubic-bezier(0.2, 0.8, 0.2, 1)',
  };
  return <View style={[style, rising as unknown as ViewStyle]}>{children}</View>;
}
