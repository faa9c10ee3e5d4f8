import { useRef, useState } from 'react';
import { Modal, View } from 'react-native';
import { useBackButton } from '../keys/backButton';
import { useInWords } from '../text/labelWords';
import { useCovering } from './covering';
import { entrances } from './entrances';
import type { LayerProps } from './layerTypes';

const wantsLessMotion = () => matchMedia('(prefers-reduced-motion: reduce)').matches;

export function Layer({ label, entrance, onClose, children }: LayerProps) {
  const dialog = useRef<HTMLElement>(null);
  useBackButton(() => {
    onClose();
    return true;
  });
  useCovering(dialog, 'body > *');
  const [coming] = useState(() => entrances[entrance === 'slide' && wantsLessMotion() ? 'fade' : entrance]);
  return (
    // With an entrance of the library's a layer counts as open only once that has ended: later, on a busy device, than
    // what was opened out of it, which would then no longer be a dialog to screen readers.
    <Modal transparent animationType="none" aria-label={useInWords(label)} ref={dialog as never}>
      <View style={coming}>{children}</View>
    </Modal>
  );
}
