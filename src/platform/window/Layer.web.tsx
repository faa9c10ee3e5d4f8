import { useRef, useState } from 'react';
import { Modal, StyleSheet, View, type ViewStyle } from 'react-native';
import { useBackButton } from '../keys/backButton';
import { useCovering } from './covering';
import type { LayerProps } from './layerTypes';

const comingFrom = (start: object) =>
  ({
    flex: 1,
    animationDuration: '250ms',
    animationTimingFunction: 'cubic-bezier(0.215, 0.61, 0.355, 1)',
    animationKeyframes: { from: start },
  }) as ViewStyle;

// With an entrance of the library's a layer counts as open only once that has ended: later, on a busy device, than
// what was opened out of it, which would then no longer be a dialog to screen readers.
const entrances = StyleSheet.create({
  none: { flex: 1 },
  fade: comingFrom({ opacity: 0 }),
  slide: comingFrom({ transform: 'translateY(100%)' }),
});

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
    <Modal transparent animationType="none" aria-label={label} ref={dialog as never}>
      <View style={coming}>{children}</View>
    </Modal>
  );
}
