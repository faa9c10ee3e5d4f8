/*
 * Shows a dialog that fills its parent, takes the focus and closes with the back button while its
 * screen is in front.
 */
import { type RefObject, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useBackButton } from '../keys/backButton';
import { useInWords } from '../text/labelWords';
import { useCovering } from './covering';
import { useIsFocused } from './isFocused';
import type { OverlayProps } from './overlayTypes';

export function Overlay({ ref, onClose, style, ...view }: OverlayProps) {
  const own = useRef<View>(null);
  const layer = ref ?? own;
  useBackButton(() => {
    onClose();
    return true;
  }, useIsFocused());
  // Without a holder the layer's own siblings are covered, so it must stand beside what it hides.
  useCovering(layer as RefObject<HTMLElement | null>);
  return (
    <View
      role="dialog"
      {...view}
      aria-label={useInWords(view['aria-label'])}
      ref={layer}
      style={[StyleSheet.absoluteFill, style]}
    />
  );
}
