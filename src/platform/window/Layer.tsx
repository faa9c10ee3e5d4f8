import { AccessibilityInfo, Modal } from 'react-native';
import { InGuardedWindow, useGuard } from './guard';
import type { LayerProps } from './layerTypes';

/** A window of its own over the whole app, with the back button and the focus for as long as it is drawn. */
export function Layer({ label, entrance, guarded = false, onClose, children }: LayerProps) {
  const isSafe = useGuard(guarded);
  if (guarded && !isSafe) return null;
  return (
    <InGuardedWindow value={guarded}>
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
    </InGuardedWindow>
  );
}
