/*
 * Turns one finger's touch on a view into either a tap or a drag. The start of the touch is kept
 * in a ref, moves are reported once the finger has gone far enough, and lifting it ends in a drop
 * or a tap. The ref outlives redraws and causes none, so each handler finds what the one before it
 * wrote.
 */
import { type ReactNode, useRef } from 'react';
import { type GestureResponderEvent, type StyleProp, View, type ViewStyle } from 'react-native';
import type { Point } from '@/platform/geometryTypes';
import { chosen } from '@/platform/touch/chosen';
import { eachFinger } from '@/platform/touch/eachFinger';
import { activatedBy, touchSurface } from '@/platform/touch/surface';
import { fingerOf } from '@/platform/touch/touches';

/** From this distance on a touch is a drag. */
const DRAG_STARTS = 8;

/** The finger in the window, and where inside the surface it took hold. */
export interface Drag extends Point {
  grabX: number;
  grabY: number;
}

export interface DraggableProps {
  label: string;
  state?: { selected?: boolean };
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  onTap(): void;
  onDrag(drag: Drag): void;
  onDrop(drag: Drag): void;
  /** The system took the touch away. */
  onCancel(): void;
  children?: ReactNode;
}

/** One surface that tells a tap from a drag. It must stay mounted for as long as it is dragged. */
export function Draggable(props: DraggableProps) {
  const { label, state, disabled = false, style, testID, onTap, onDrag, onDrop, onCancel, children } = props;
  const touch = useRef({
    finger: undefined as string | undefined,
    isDown: false,
    x: 0,
    y: 0,
    grabX: 0,
    grabY: 0,
    drag: undefined as Drag | undefined,
  });

  function grab({ nativeEvent }: GestureResponderEvent) {
    const { identifier: finger, pageX: x, pageY: y, locationX: grabX, locationY: grabY } = nativeEvent;
    // Nothing is recorded here while disabled, so the later handlers find no touch under way and
    // ignore it.
    if (disabled) return;
    touch.current = { finger, isDown: true, x, y, grabX, grabY, drag: undefined };
  }

  function move(event: GestureResponderEvent) {
    const { finger, isDown, x, y, grabX, grabY, drag } = touch.current;
    const own = fingerOf(event, finger);
    if (!own || !isDown) return;
    // The threshold counts only until the drag begins. From (100, 100), a move to (104, 104) is
    // about 5.7 away and ignored, while (106, 106) is about 8.5 away and starts the drag. After
    // that, even a finger back at its start is dragging and can no longer end as a tap.
    if (!drag && Math.hypot(own.pageX - x, own.pageY - y) < DRAG_STARTS) return;
    touch.current.drag = { x: own.pageX, y: own.pageY, grabX, grabY };
    onDrag(touch.current.drag);
  }

  function up({ nativeEvent }: GestureResponderEvent) {
    const { finger, isDown, drag } = touch.current;
    if (nativeEvent.identifier !== finger || !isDown) return;
    touch.current.isDown = false;
    // The drop is at the last point that `move` reported, not at the coordinates of the lift.
    if (drag) onDrop(drag);
    else onTap();
  }

  function cancel() {
    // A touch that never became a drag is cancelled too, but one that has already been lifted is
    // not.
    if (touch.current.isDown) onCancel();
    touch.current.isDown = false;
  }

  return (
    <View
      role="button"
      aria-label={label}
      aria-disabled={disabled}
      testID={testID}
      {...(state?.selected !== undefined && chosen(state.selected))}
      {...activatedBy(() => disabled || onTap())}
      {...eachFinger({ first: grab, move, up, cancel })}
      onStartShouldSetResponder={() => !disabled}
      onMoveShouldSetResponder={() => touch.current.isDown}
      style={[touchSurface, style]}
    >
      {children}
    </View>
  );
}
