import { AccessibilityInfo, Modal } from 'react-native';
import type { LayerProps } from './layerTypes';

/** A window of its own over the whole app, with the back button and the focus for as long as it is drawn. */
export const Layer = ({ label, entrance, onClose, children }: LayerProps) => (
  <Modal
    transparent
    statusBarTranslucent
    navigationBarTranslucent
    animationType={entrance}
    onRequestClose={onClose}
    onShow={() => label && AccessibilityInfo.announceForAccessibility(label)}
  >
    {children}
  </Modal>
);
