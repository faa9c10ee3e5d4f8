/*
 * Shows a panel that takes the focus, and the back button only if it can be closed.
 */
import { type RefObject, useRef } from 'react';
import { View } from 'react-native';
import { useBackButton } from '../keys/backButton';
import { useCovering } from './covering';
import { useIsFocused } from './isFocused';
import type { PopupProps } from './overlayTypes';

export function Popup({ onClose, ...view }: PopupProps) {
  const panel = useRef<View>(null);
  const inFront = useIsFocused();
  useBackButton(() => {
    onClose?.();
    return true;
  }, inFront && !!onClose);
  // With null no sibling goes out of reach, yet the focus still returns at the end.
  useCovering(panel as unknown as RefObject<HTMLElement | null>, null);
  return <View {...view} ref={panel} />;
}
