/*
 * Turns pinches, pans and double taps into a pose for the photo, and swipes into closing or
 * turning. A touch gesture starts from the pose remembered when it was granted, the functions of
 * `photoGestures` work out the next one, and `take` writes it straight to the view. React state
 * only holds whether the photo is enlarged, for the accessibility action. On release, a gesture
 * that never had two fingers is read as a tap or a swipe.
 */
import { type ReactNode, useMemo, useRef, useState } from 'react';
import { PanResponder, StyleSheet, useWindowDimensions, View } from 'react-native';
import { pinchedByWheel } from '@/platform/touch/surface';
import { OWN_GESTURES, spreadOf } from '@/platform/touch/touches';
import { restyle } from '@/platform/views/restyle';
import { AT_REST, CLOSER, isDoubleTap, meaningOf, type PhotoPose, panned, pinched } from './photoGestures';

interface ZoomAreaProps {
  label: string;
  /** False leaves the content in its place; swipes count as ever. */
  zooms: boolean;
  onClose: () => void;
  /** Asks for the photo that many places further. */
  onTurn: (by: 1 | -1) => void;
  children: ReactNode;
}

/** Pinch or wheel, pan, double tap and swipes over one photo. */
export function ZoomArea({ label, zooms, onClose, onTurn, children }: ZoomAreaProps) {
  const { width, height } = useWindowDimensions();
  const content = useRef<View>(null);
  const [enlarged, setEnlarged] = useState(false);
  // The pose changes with every frame of a gesture, so React draws none of it.
  const memory = useRef({ pose: AT_REST, start: AT_REST, pinch: 0, lastTap: 0 }).current;

  // New callbacks or a new window size rebuild the handlers; the pose outlives that because it is
  // kept in `memory`.
  const gestures = useMemo(() => {
    const take = (pose: PhotoPose) => {
      if (!zooms) return;
      memory.pose = pose;
      const { x, y, zoom } = pose;
      // Translating before scaling keeps x and y in window points; the other way round they would
      // be multiplied by the zoom.
      const transform = `translate(${x.toFixed(1)}px, ${y.toFixed(1)}px) scale(${zoom.toFixed(3)})`;
      restyle(content.current, { transform });
      // The same value again causes no update, so a gesture only brings React in as it leaves or
      // reaches zoom 1.
      setEnlarged(zoom !== 1);
    };
    const toggle = () => take(memory.pose.zoom === 1 ? CLOSER : AT_REST);
    const tap = () => {
      const now = Date.now();
      const double = isDoubleTap(memory.lastTap, now);
      // Forgetting the time after a double tap makes a quick third tap count as a first one.
      memory.lastTap = double ? 0 : now;
      if (double) toggle();
    };
    const responder = PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      onMoveShouldSetPanResponder: () => true,
      // Once begun, a gesture is not handed over to another view that asks for it.
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant: () => {
        memory.start = memory.pose;
        memory.pinch = 0;
      },
      // Two fingers are no tap, even if they never move.
      onPanResponderStart: (event) => {
        // Zero stands for no pinch yet. The first spread found stays the base until the next
        // grant.
        memory.pinch ||= spreadOf(event) ?? 0;
      },
      onPanResponderMove: (event, { dx, dy }) => {
        const distance = spreadOf(event);
        if (distance !== null) {
          // At least 1, so the division below never meets a zero. Fingers that go from 100 to 150
          // apart give a spread of 1.5.
          memory.pinch ||= Math.max(1, distance);
          take(pinched(memory.start, distance / memory.pinch, { width, height }));
        } else if (memory.pinch === 0 && memory.pose.zoom > 1) {
          // The finger left over from a pinch does not pan, as `pinch` is still set.
          take(panned(memory.start, dx, dy, { width, height }));
        }
      },
      onPanResponderRelease: (_event, { dx, dy }) => {
        if (memory.pinch > 0) return;
        const meaning = meaningOf(dx, dy, memory.pose.zoom);
        if (meaning === 'tap') tap();
        else if (meaning === 'close') onClose();
        else if (meaning) onTurn(meaning === 'next' ? 1 : -1);
      },
    });
    // A wheel has no grant, so each spread applies to the current pose instead of `memory.start`.
    const wheel = pinchedByWheel((spread) => take(pinched(memory.pose, spread, { width, height })));
    return { handlers: { ...responder.panHandlers, ...wheel }, toggle };
  }, [memory, zooms, width, height, onClose, onTurn]);

  return (
    <View
      {...gestures.handlers}
      accessible
      role="img"
      aria-label={label}
      accessibilityActions={[{ name: 'activate', label: enlarged ? 'Reset zoom' : 'Zoom in' }]}
      onAccessibilityAction={gestures.toggle}
      style={[styles.area, OWN_GESTURES]}
    >
      <View ref={content} style={styles.content}>
        {children}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  area: { flex: 1, overflow: 'hidden' },
  content: { flex: 1 },
});
