import { type RefObject, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useBackButton } from '../keys/backButton';
import { useCovering } from './covering';
import type { OverlayProps } from './overlayTypes';

export function Overlay({ ref, onClose, covered, style, ...view }: OverlayProps) {
  const own = useRef<View>(null);
  const layer = ref ?? own;
  useBackButton(() => {
    onClose();
    return true;
  }, !covered);
  useCovering(layer as RefObject<HTMLElement | null>);
  return <View role="dialog" {...view} ref={layer} style={[StyleSheet.absoluteFill, style]} />;
}
