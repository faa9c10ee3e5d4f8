import { useRef, useState } from 'react';
import { PanResponder } from 'react-native';
import { useLatest } from '@/core/latest';
import { dismissKeyboard } from '@/platform/keys/keyboard';
import { type Drag, type Offset, offsetAfter } from './cardDesign';

const DRAG_BEGINS = 8;

/** Lets a finger move what `drag` names; `move` is told each new offset. */
export function useCardDrag(
  drag: Drag | undefined,
  scale: number,
  move: (layer: Drag['layer'], to: Offset) => void,
) {
  const begun = useRef<Drag>(undefined);
  const [dragging, setDragging] = useState(false);
  const current = useLatest(() => drag);
  const follow = useLatest((travel: Offset) => {
    if (begun.current) move(begun.current.layer, offsetAfter(begun.current, travel, scale));
  });
  const [{ panHandlers }] = useState(() =>
    PanResponder.create({
      // At once, or the phone's own scroller would take every drag that begins upwards or downwards.
      onStartShouldSetPanResponder: () => current() !== undefined,
      onMoveShouldSetPanResponder: (_event, { dx, dy }) =>
        current() !== undefined && Math.abs(dx) + Math.abs(dy) > DRAG_BEGINS,
      onPanResponderGrant() {
        dismissKeyboard();
        begun.current = current();
        setDragging(true);
      },
      onPanResponderMove: (_event, { dx, dy }) => follow({ x: dx, y: dy }),
      onPanResponderTerminationRequest: () => false,
      onPanResponderRelease: () => setDragging(false),
      onPanResponderTerminate: () => setDragging(false),
    }),
  );
  return { panHandlers, dragging };
}
