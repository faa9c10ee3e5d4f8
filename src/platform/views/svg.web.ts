import { type ComponentProps, createElement } from 'react';
import type { ViewStyle } from 'react-native';
import type * as Native from 'react-native-svg';

// The browser draws SVG itself, many times faster than through the phone library's imitation.
const element = <Name extends keyof typeof Native>(tag: string) => tag as unknown as (typeof Native)[Name];

export const Circle = element<'Circle'>('circle');
export const ClipPath = element<'ClipPath'>('clipPath');
export const Defs = element<'G'>('defs');
export const G = element<'G'>('g');
export const Image = element<'Image'>('image');
export const LinearGradient = element<'LinearGradient'>('linearGradient');
export const Path = element<'Path'>('path');
export const Rect = element<'Rect'>('rect');
export const Stop = element<'Stop'>('stop');
/**
 * The page reads a plain style record, no list. And a screen reader would say "image" to each drawing: what it stands in
 * has the label.
 */
export const Svg = (props: Omit<ComponentProps<typeof Native.Svg>, 'style'> & { style?: ViewStyle }) =>
  createElement('svg', { 'aria-hidden': true, ...(props as object) });
export const SvgText = element<'Text'>('text');
