import { StyleSheet, View } from 'react-native';
import { useBackButton } from '../keys/backButton';
import { useIsFocused } from './isFocused';
import type { OverlayProps } from './overlayTypes';

/** What opens over its siblings without being a `Modal`: it fills its parent, and the back button closes it. */
export function Overlay({ onClose, style, ...view }: OverlayProps) {
  useBackButton(() => {
    onClose();
    return true;
  }, useIsFocused());
  return <View accessibilityViewIsModal {...view} style={[StyleSheet.absoluteFill, style]} />;
}
