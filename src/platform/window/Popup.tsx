import { View } from 'react-native';
import { useBackButton } from '../keys/backButton';
import type { PopupProps } from './overlayTypes';

/** What opens beside its button, while the rest of the screen stays in reach. The back button closes it. */
export function Popup({ onClose, ...view }: PopupProps) {
  useBackButton(() => {
    onClose?.();
    return true;
  }, !!onClose);
  return <View {...view} />;
}
