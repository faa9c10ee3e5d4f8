import { useRef } from 'react';
import { type GestureResponderEvent, StyleSheet, View, type ViewStyle } from 'react-native';
import type { Size } from '@/platform/geometryTypes';
import type { CropArea } from '@/platform/zembNative/photoFraming';
import { dragged, type Grip } from './photoEdits';

const TOUCH = 44;

/** The whole box first, so that the handles lie over it. */
const GRIPS: readonly Grip[] = [
  [0, 0],
  [-1, -1],
  [0, -1],
  [1, -1],
  [-1, 0],
  [1, 0],
  [-1, 1],
  [0, 1],
  [1, 1],
];

/** Where a handle begins along one side of the selection, and how long it is. */
function span(edge: number, start: number, length: number): [number, number] {
  if (edge === 0) return [start + TOUCH / 2, Math.max(0, length - TOUCH)];
  return [start + (edge > 0 ? length : 0) - TOUCH / 2, TOUCH];
}

export interface FreeCropProps {
  box: Size;
  /** The natural size of the picture that is fitted into the box. */
  picture: Size;
  area: CropArea;
  onChange(area: CropArea): void;
}

/** The crop box over a picture, moved and sized by dragging. */
export function FreeCrop({ box, picture, area, onChange }: FreeCropProps) {
  const start = useRef({ pageX: 0, pageY: 0, area });
  const fit = Math.min(box.width / picture.width, box.height / picture.height);
  const shown = { width: picture.width * fit, height: picture.height * fit };
  const [x0, y0, x1, y1] = area;
  const selection = {
    left: (box.width - shown.width) / 2 + x0 * shown.width,
    top: (box.height - shown.height) / 2 + y0 * shown.height,
    width: (x1 - x0) * shown.width,
    height: (y1 - y0) * shown.height,
  };

  function placeOf([x, y]: Grip): ViewStyle {
    if (x === 0 && y === 0) return selection;
    const [left, width] = span(x, selection.left, selection.width);
    const [top, height] = span(y, selection.top, selection.height);
    return { left, top, width, height };
  }

  function take({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) {
    start.current = { pageX, pageY, area };
    // Keeps the phone's scroll view from taking the drag over.
    return true;
  }

  function move(grip: Grip, { nativeEvent: { pageX, pageY } }: GestureResponderEvent) {
    const from = start.current;
    onChange(
      dragged(from.area, grip, (pageX - from.pageX) / shown.width, (pageY - from.pageY) / shown.height),
    );
  }

  return (
    <View style={styles.layer}>
      <View style={styles.shade}>
        <View style={[styles.selection, selection]}>
          <View style={styles.surroundings} />
        </View>
      </View>
      {GRIPS.map((grip) => (
        <View
          key={grip.join()}
          testID={`crop-grip ${grip.join()}`}
          style={[styles.grip, placeOf(grip)]}
          onStartShouldSetResponder={() => true}
          onResponderTerminationRequest={() => false}
          onResponderGrant={take}
          onResponderMove={(event) => move(grip, event)}
        >
          {grip[0] !== 0 && grip[1] !== 0 && <View style={styles.corner} />}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  shade: { ...StyleSheet.absoluteFill, borderRadius: 12, overflow: 'hidden', pointerEvents: 'none' },
  selection: {
    position: 'absolute',
    borderWidth: 2,
    borderColor: '#ffffff',
  },
  // A border as well: before Android 9 there are no shadows. It begins outside the other one.
  surroundings: { position: 'absolute', inset: -602, borderWidth: 600, borderColor: 'rgba(0,0,0,0.45)' },
  grip: {
    position: 'absolute',
    alignItems: 'center',
    justifyContent: 'center',
    touchAction: 'none',
    userSelect: 'none',
  } as object,
  corner: {
    width: 12,
    height: 12,
    borderRadius: 6,
    backgroundColor: '#ffffff',
    boxShadow: '0px 0px 3px rgba(0,0,0,0.5)',
  },
});
