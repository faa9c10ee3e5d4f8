import { useLayoutEffect } from 'react';
import { AccessibilityInfo, Modal, View } from 'react-native';
import { useSafeAreaFrame } from 'react-native-safe-area-context';
import { dismissKeyboard } from '../keys/keyboard';
import { useInWords } from '../text/labelWords';
import { InGuardedWindow, useGuard } from './guard';
import type { LayerProps } from './layerTypes';

/** A window of its own over the whole app, with the back button and the focus for as long as it is drawn. */
export function Layer({ label: name, entrance, guarded = false, onClose, children }: LayerProps) {
  const label = useInWords(name);
  const isSafe = useGuard(guarded);
  const { x, width } = useSafeAreaFrame();
  // A field below would keep the focus and lose the keyboard. Asked to be written in again, it would do nothing.
  useLayoutEffect(dismissKeyboard, []);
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
        {/* On a phone that lies on its side the app keeps clear of the system's buttons, and this window does not. */}
        <View style={{ flex: 1, marginLeft: x, width }}>{children}</View>
      </Modal>
    </InGuardedWindow>
  );
}
