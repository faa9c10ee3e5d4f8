import { type ReactNode, useRef } from 'react';
import { type GestureResponderEvent, type StyleProp, View, type ViewStyle } from 'react-native';
import type { Point } from '@/platform/geometryTypes';
import { chosen } from '@/platform/touch/chosen';
import { activatedBy, touchSurface } from '@/platform/touch/surface';
import { fingerOf, TAKES_TOUCHES } from '@/platform/touch/touches';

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
    x: 0,
    y: 0,
    grabX: 0,
    grabY: 0,
    drag: undefined as Drag | undefined,
  });

  function grab({ nativeEvent }: GestureResponderEvent) {
    const { identifier: finger, pageX: x, pageY: y, locationX: grabX, locationY: grabY } = nativeEvent;
    touch.current = { finger, x, y, grabX, grabY, drag: undefined };
    // Keeps the phone's own scroller from taking the touch.
    return true;
  }

  function move(event: GestureResponderEvent) {
    const { finger, x, y, grabX, grabY, drag } = touch.current;
    const own = fingerOf(event, finger);
    if (!own) return;
    if (!drag && Math.hypot(own.pageX - x, own.pageY - y) < DRAG_STARTS) return;
    touch.current.drag = { x: own.pageX, y: own.pageY, grabX, grabY };
    onDrag(touch.current.drag);
  }

  function lift({ nativeEvent }: GestureResponderEvent) {
    const { finger, drag } = touch.current;
    if (nativeEvent.identifier !== finger) return;
    touch.current.finger = undefined;
    if (drag) onDrop(drag);
    else onTap();
  }

  return (
    <View
      role="button"
      aria-label={label}
      aria-disabled={disabled}
      testID={testID}
      {...(state?.selected !== undefined && chosen(state.selected))}
      {...activatedBy(() => disabled || onTap())}
      {...TAKES_TOUCHES}
      onStartShouldSetResponder={() => !disabled}
      onResponderGrant={grab}
      onResponderMove={move}
      // Another finger may rest on. The last one may also have been taken away by the system.
      onResponderEnd={(event) => event.nativeEvent.touches.length > 0 && lift(event)}
      onResponderRelease={lift}
      onResponderTerminate={onCancel}
      style={[touchSurface, style]}
    >
      {children}
    </View>
  );
}
