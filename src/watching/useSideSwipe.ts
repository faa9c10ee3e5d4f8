import { useState } from 'react';
import { PanResponder } from 'react-native';
import { useLatest } from '@/core/latest';

/**
 * For a view that is paged by a drag: it takes the drag once it has gone `takeAt` sideways, and one that ends beyond
 * `turnAt` is a step, forwards when the finger moved left.
 */
export function useSideSwipe(takeAt: number, turnAt: number, onStep: (step: 1 | -1) => void) {
  const step = useLatest(onStep);
  return useState(() => {
    // The responder counts from 0 again once it has the drag.
    let before = 0;
    let justEnded = false;
    const { panHandlers } = PanResponder.create({
      onMoveShouldSetPanResponderCapture: (_event, { dx, dy }) => {
        const isTaken = Math.abs(dx) > takeAt && Math.abs(dx) > Math.abs(dy);
        if (isTaken) before = dx;
        return isTaken;
      },
      onPanResponderTerminationRequest: () => false,
      onPanResponderRelease: (_event, { dx }) => {
        justEnded = true;
        setTimeout(() => {
          justEnded = false;
        });
        if (Math.abs(before + dx) > turnAt) step(before + dx < 0 ? 1 : -1);
      },
    });
    /** A browser ends the drag of a mouse with a click on what lies under it. */
    const unlessDragged = (onPress: () => void) => () => justEnded || onPress();
    return { panHandlers, unlessDragged };
  })[0];
}
