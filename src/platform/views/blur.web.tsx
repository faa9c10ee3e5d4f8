/*
 * Blurs by the CSS backdrop filter of a single view, which carries the colour and the rounding as
 * well. So the layer ignores `target`, and `BlurTarget` hands its children through unwrapped.
 */
import type { ReactNode, RefObject } from 'react';
import { StyleSheet, View } from 'react-native';
import type { BlurLayerProps } from './blurTypes';

export const blursDeeply: boolean = false;

export function BlurLayer({ intensity, color, radius }: BlurLayerProps) {
  // An intensity of 50 gives a blur of 10px; from 100 on it stays at 20px.
  const filter = `blur(${Math.min(100, intensity) * 0.2}px) saturate(160%)`;
  const style = { backgroundColor: color, borderRadius: radius, backdropFilter: filter };
  return <View pointerEvents="none" style={[StyleSheet.absoluteFill, style]} />;
}

/** The browser blurs whatever lies behind, without being told what that is. */
export const BlurTarget = ({ children }: { target: RefObject<View | null>; children: ReactNode }) => children;
