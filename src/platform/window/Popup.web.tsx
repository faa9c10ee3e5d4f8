import { type RefObject, useRef } from 'react';
import { View } from 'react-native';
import { useBackButton } from '../keys/backButton';
import { useCovering } from './covering';
import type { PopupProps } from './overlayTypes';

export function Popup({ onClose, ...view }: PopupProps) {
  const panel = useRef<View>(null);
  useBackButton(() => {
    onClose?.();
    return true;
  }, !!onClose);
  useCovering(panel as unknown as RefObject<HTMLElement | null>, null);
  return <View {...view} ref={panel} />;
}
