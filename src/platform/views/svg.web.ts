import type { ComponentProps, ComponentType } from 'react';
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
/** The page reads a plain style record, no list. */
export const Svg = element<'Svg'>('svg') as ComponentType<
  Omit<ComponentProps<typeof Native.Svg>, 'style'> & { style?: ViewStyle }
>;
export const SvgText = element<'Text'>('text');
