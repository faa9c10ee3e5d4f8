import { BlurTargetView, BlurView } from 'expo-blur';
import type { ReactNode, RefObject } from 'react';
import { StyleSheet, View } from 'react-native';
import { apiLevel } from '../system/deviceInfo';
import type { BlurLayerProps } from './blurTypes';

/** Whether a blurred picture is calm enough for a thin colour over it. */
export const blursDeeply = apiLevel >= 31;

/** A layer behind its siblings that blurs what lies under its parent. */
export function BlurLayer({ intensity, color, radius, target }: BlurLayerProps) {
  const fill = <View pointerEvents="none" style={[StyleSheet.absoluteFill, { backgroundColor: color }]} />;
  // Android blurs only a view that was named as the target. Without one the colour is laid twice, or texts
  // under a translucent surface would shine through sharply.
  if (!target) {
    return (
      <>
        {fill}
        {fill}
      </>
    );
  }
  return (
    <BlurView
      pointerEvents="none"
      intensity={intensity}
      blurTarget={target}
      blurMethod="dimezisBlurViewSdk31Plus"
      style={[StyleSheet.absoluteFill, { borderRadius: radius, overflow: 'hidden' }]}
    >
      {fill}
    </BlurView>
  );
}

/** Marks the content that a `BlurLayer` elsewhere blurs. The layer must not lie inside it. */
export function BlurTarget({ target, children }: { target: RefObject<View | null>; children: ReactNode }) {
  return (
    <BlurTargetView ref={target} style={{ flex: 1 }}>
      {children}
    </BlurTargetView>
  );
}
