import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useBackButton } from '../keys/backButton';
import { announce } from '../system/announce';
import { useInWords } from '../text/labelWords';
import { useIsFocused } from './isFocused';
import type { OverlayProps } from './overlayTypes';

/** What opens over its siblings without being a `Modal`: it fills its parent, and the back button closes it. */
export function Overlay({ onClose, style, 'aria-label': name, ...view }: OverlayProps) {
  const label = useInWords(name);
  const inFront = useIsFocused();
  useBackButton(() => {
    onClose();
    return true;
  }, inFront);
  useEffect(() => {
    if (inFront && label) announce(label);
  }, [inFront, label]);
  return <View accessibilityViewIsModal {...view} style={[StyleSheet.absoluteFill, style]} />;
}
