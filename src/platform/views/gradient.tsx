/*
 * Turns a named direction into the start and end points of the native gradient, given as fractions
 * of the view's width and height.
 */
import { LinearGradient } from 'expo-linear-gradient';
import type { GradientProps } from './gradientTypes';

const START = { x: 0, y: 0 };
/**
 * "right" keeps y at 0, so the colours change only across.
 */
const ends = { down: { x: 0, y: 1 }, right: { x: 1, y: 0 }, diagonal: { x: 1, y: 1 } };

/** A view whose background is a linear gradient. */
export const Gradient = ({ colors, stops, direction = 'down', ...props }: GradientProps) => (
  <LinearGradient
    {...props}
    colors={colors as [string, string]}
    locations={stops as [number, number] | undefined}
    start={START}
    end={ends[direction]}
  />
);
