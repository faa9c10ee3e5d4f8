import { type ReactNode, useRef, useState } from 'react';
import { type GestureResponderEvent, StyleSheet, View } from 'react-native';
import type { Point } from '@/platform/geometryTypes';
import { distance, OWN_GESTURES, spreadOf, TAKES_TOUCHES, touchOf } from '@/platform/touch/touches';
import { draggedTo, type Placement } from './overlays';

/** A shorter movement is a tap. */
const SLACK = 4;

interface DraggableOverlayProps extends Placement {
  selected: boolean;
  onSelect(): void;
  onTap?(): void;
  /** Whether it lies on the upright centre line, and on the level one. */
  onGuide(x: boolean, y: boolean): void;
  /** Told once, at the end of a drag: until then only this view is redrawn. */
  onMove(to: Point): void;
  onDragPoint(finger: Point, final: boolean): void;
  onDragCancel(): void;
  children: ReactNode;
}

/** The frame around a text, a sticker or the place. */
export function DraggableOverlay({ x, y, scale, selected, children, ...on }: DraggableOverlayProps) {
  const gesture = useRef<{ down: Point; pinched: boolean; to?: Point }>({ down: { x, y }, pinched: false });
  const [carried, setCarried] = useState<Point | null>(null);

  function take(event: GestureResponderEvent) {
    gesture.current = { down: touchOf(event), pinched: false };
    on.onSelect();
  }

  function countFingers(event: GestureResponderEvent) {
    if (spreadOf(event) !== null) gesture.current.pinched = true;
  }

  function move(event: GestureResponderEvent) {
    countFingers(event);
    const { down, pinched, to: before } = gesture.current;
    const finger = touchOf(event);
    if (pinched || (!before && distance(down, finger) < SLACK)) return;
    const to = draggedTo({ x, y }, down, finger);
    gesture.current.to = to;
    on.onDragPoint(finger, false);
    on.onGuide(to.x === 0, to.y === 0);
    setCarried(to);
  }

  /** Without a finger the touch was taken away. */
  function letGo(finger?: Point) {
    const { pinched, to } = gesture.current;
    setCarried(null);
    on.onGuide(false, false);
    if (to) on.onMove(to);
    if (finger && to && !pinched) on.onDragPoint(finger, true);
    else on.onDragCancel();
    if (finger && !to && !pinched) on.onTap?.();
  }

  const at = carried ?? { x, y };
  const transform = [{ translateX: at.x }, { translateY: at.y }, { scale }];
  return (
    <View style={styles.canvas}>
      <View
        {...TAKES_TOUCHES}
        onResponderGrant={take}
        onResponderStart={countFingers}
        onResponderMove={move}
        onResponderRelease={(event) => {
          // A browser would send a click after the tap, to whatever the tap has opened.
          if (!gesture.current.to && !gesture.current.pinched) event.preventDefault();
          letGo(touchOf(event));
        }}
        onResponderTerminate={() => letGo()}
        style={[styles.frame, OWN_GESTURES, selected && styles.selected, { transform }]}
      >
        {children}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  canvas: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'box-none',
  },
  frame: {
    padding: 3,
    borderRadius: 10,
    borderWidth: 1.5,
    borderColor: 'transparent',
    pointerEvents: 'box-only',
  },
  selected: { borderColor: 'rgba(255,255,255,0.85)' },
});
