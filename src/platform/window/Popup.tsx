import { View } from 'react-native';
import { useBackButton } from '../keys/backButton';
import { useIsFocused } from './isFocused';
import type { PopupProps } from './overlayTypes';

/** What opens beside its button, while the rest of the screen stays in reach. The back button closes it. */
export function Popup({ onClose, ...view }: PopupProps) {
  const inFront = useIsFocused();
  useBackButton(() => {
    onClose?.();
    return true;
  }, inFront && !!onClose);
  return <View {...view} />;
}
