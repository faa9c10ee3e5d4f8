/*
 * Shows a part of a larger surface and turns touches into a pan, a zoom or a return to the start.
 * A gesture remembers the view and the finger from its beginning, and each step works out the new
 * view from those. The result goes through `boundView` when it is drawn, and the bounded view is
 * what the parent reads through the ref.
 */
import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { type GestureResponderEvent, StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import type { Size } from '@/platform/geometryTypes';
import { pinchedByWheel, touchSurface } from '@/platform/touch/surface';
import { Tap } from '@/platform/touch/tap';
import { distance, spreadOf, touchOf } from '@/platform/touch/touches';
import { useArcadeCopy, usePanel } from '../../ui';
import { boundView, type CanvasView, HOME, isAwayFromHome, WORLD, zoomed } from './world';

/** A shorter movement is a tap. */
const SLACK = 5;
const DOUBLE_TAP_MS = 300;

/**
 * Asked in the capture phase, so a second finger takes the gesture from a tile or handle inside,
 * while a single finger is left to them.
 */
const severalFingers = (event: GestureResponderEvent) => spreadOf(event) !== null;

interface ViewportProps {
  /** The view that is drawn. */
  ref: Ref<CanvasView>;
  size: Size;
  /** Laid out in the world's points. A pan or a pinch does not draw them again. */
  children: ReactNode;
}

/** A window on the world: one finger pans, two fingers or the wheel zoom, a double tap goes home. */
export function Viewport({ ref, size, children }: ViewportProps) {
  const { copy } = useArcadeCopy();
  const panel = usePanel();
  // What was last asked for, which can lie beyond the limits. The bounds are applied at each
  // drawing, so a new `size` corrects the view without an effect.
  const [held, show] = useState(HOME);
  const view = boundView(held, size);
  const gesture = useRef({ x: 0, y: 0, spread: null as number | null, view, moved: false });
  const tappedAt = useRef(0);
  // Has no dependency list, so the parent's ref is renewed after each drawing and does not keep an
  // old view.
  useImperativeHandle(ref, () => view);

  // Starts from the bounded view, so a pan that went past the edge leaves no dead way to travel
  // back. `moved` is passed as true when a gesture goes on with another number of fingers.
  function begin(event: GestureResponderEvent, moved = false) {
    const [finger] = event.nativeEvent.touches;
    gesture.current = { x: finger.pageX, y: finger.pageY, spread: spreadOf(event), view, moved };
  }

  // When one finger becomes two, or two become one, the measuring starts afresh, or the view would
  // jump. Fingers 100 apart that spread to 150 zoom the starting view by 1.5.
  function move(event: GestureResponderEvent) {
    const start = gesture.current;
    const spread = spreadOf(event);
    // A finger has come or gone.
    if ((spread === null) !== (start.spread === null)) return begin(event, true);
    const finger = touchOf(event);
    // Stays true once set, so a finger that returns to where it began is still not a tap.
    start.moved ||= spread !== null || distance(start, finger) > SLACK;
    if (spread && start.spread) show(zoomed(start.view, spread / start.spread, size));
    else if (start.moved) {
      show({ ...start.view, x: start.view.x + finger.x - start.x, y: start.view.y + finger.y - start.y });
    }
  }

  // A pan or pinch neither counts as a tap nor changes the time of the last one. Taps at 1000 and
  // 1250 ms go home; at 1000 and 1300 they do not.
  function release() {
    if (gesture.current.moved) return;
    if (Date.now() - tappedAt.current < DOUBLE_TAP_MS) show(HOME);
    tappedAt.current = Date.now();
  }

  // The shift comes before the scale, so it is in points of the screen: a world point p appears at
  // x + p * scale. That holds because the origin of the transform is the left top corner.
  const transform = [{ translateX: view.x }, { translateY: view.y }, { scale: view.scale }];
  return (
    <>
      <View
        {...pinchedByWheel((factor) => show((now) => zoomed(boundView(now, size), factor, size)))}
        onStartShouldSetResponder={() => true}
        onStartShouldSetResponderCapture={severalFingers}
        onMoveShouldSetResponderCapture={severalFingers}
        onResponderGrant={(event) => begin(event)}
        onResponderMove={move}
        onResponderRelease={release}
        style={[touchSurface, styles.window]}
      >
        <View style={[styles.world, { transform }]}>{children}</View>
      </View>
      {isAwayFromHome(view, size) && (
        <Tap role="button" margin={6} onPress={() => show(HOME)} style={[styles.home, panel]}>
          <Text size={11} weight="bold" tone="fg">
            {copy('{percent}% · Center', '{percent}% · وسّط', { percent: Math.round(view.scale * 100) })}
          </Text>
        </Tap>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  window: { flex: 1, pointerEvents: 'auto' },
  world: { ...WORLD, position: 'absolute', transformOrigin: 'left top' },
  home: {
    position: 'absolute',
    left: 8,
    bottom: 8,
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: 14,
  },
});
