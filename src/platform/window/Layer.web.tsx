import { useRef } from 'react';
import { Modal } from 'react-native';
import { useBackButton } from '../keys/backButton';
import { useCovering } from './covering';
import type { LayerProps } from './layerTypes';

export function Layer({ label, entrance, onClose, children }: LayerProps) {
  const dialog = useRef<HTMLElement>(null);
  useBackButton(() => {
    onClose();
    return true;
  });
  useCovering(dialog, 'body > *');
  return (
    <Modal transparent animationType={entrance} aria-label={label} ref={dialog as never}>
      {children}
    </Modal>
  );
}
