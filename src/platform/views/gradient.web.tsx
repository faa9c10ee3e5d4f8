/*
 * Writes the gradient as a CSS background image on a plain view; the caller's style comes after it
 * and wins.
 */
import { View, type ViewStyle } from 'react-native';
import type { GradientProps } from './gradientTypes';

const ends = { down: 'bottom', right: 'right', diagonal: 'bottom right' };

export function Gradient({ colors, stops, direction = 'down', style, ...props }: GradientProps) {
  // A stop of 0.25 becomes "red 25%".
  const steps = colors.map((color, place) => (stops ? `${color} ${stops[place] * 100}%` : color));
  const fill = { backgroundImage: `linear-gradient(to ${ends[direction]}, ${steps.join(', ')})` };
  return <View {...props} style={[fill as ViewStyle, style]} />;
}
