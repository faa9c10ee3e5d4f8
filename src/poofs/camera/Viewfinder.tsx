// What lies over the camera's live picture.
import { useEffect, useRef, useState } from 'react';
import { type GestureResponderEvent, StyleSheet, View } from 'react-native';
import { hasMotionSensor, watchMotion } from '@/platform/sensors/deviceMotion';
import { OWN_GESTURES, spreadOf, TAKES_TOUCHES, type Touch, touchOf } from '@/platform/touch/touches';
import { isDoubleTap, isTap, levelOf, pinchedZoom } from './cameraRules';

interface LensGesturesProps {
  zoom: number;
  onZoom(zoom: number): void;
  onDoubleTap(): void;
}

/**
 * Turns raw touches into zoom and double taps. What is held lives in a ref, since it changes
 * during a gesture and nothing drawn depends on it.
 */
export function LensGestures({ zoom, onZoom, onDoubleTap }: LensGesturesProps) {
  const held = useRef<{ down?: Touch; lastTap?: Touch; pinch?: { spread: number; zoom: number } }>({});

  function start(event: GestureResponderEvent) {
    const spread = spreadOf(event);
    // A single finger keeps `lastTap`, so this touch can become the second of a pair. A pinch
    // replaces everything, and without `down` its end cannot pass for a tap.
    if (spread === null) held.current.down = touchOf(event);
    else held.current = { pinch: { spread, zoom } };
  }

  function move(event: GestureResponderEvent) {
    const { pinch } = held.current;
    const spread = spreadOf(event);
    // Reckoned from where the pinch began, not from the last move, so rounding does not add up.
    // From zoom 0.2, fingers going from 100 to 200 apart give 0.2 + 1/4 = 0.45. A starting spread
    // of 0 is skipped, as it would be divided by.
    if (pinch?.spread && spread !== null) onZoom(pinchedZoom(pinch, spread));
  }

  function end(event: GestureResponderEvent) {
    const { down, lastTap } = held.current;
    const up = touchOf(event);
    held.current = { lastTap };
    if (!down || !isTap(down, up)) return;
    const isSecond = lastTap && isDoubleTap(lastTap, up);
    // A pair is used up at once, so a third quick tap starts a new one. Lifts at 1000 and 1250 ms
    // make a pair; at 1000 and 1300 they do not.
    held.current = isSecond ? {} : { lastTap: up };
    if (isSecond) onDoubleTap();
  }

  return (
    <View
      {...TAKES_TOUCHES}
      onResponderStart={start}
      onResponderMove={move}
      onResponderEnd={end}
      onResponderTerminate={() => {
        // A gesture taken over by another view forgets the earlier tap too.
        held.current = {};
      }}
      style={[StyleSheet.absoluteFill, OWN_GESTURES]}
    />
  );
}

const THIRDS = ['33.33%', '66.67%'] as const;

export const ThirdsGrid = () => (
  <View style={styles.over}>
    {THIRDS.map((left) => (
      <View key={left} style={[styles.line, styles.upright, { left }]} />
    ))}
    {THIRDS.map((top) => (
      <View key={top} style={[styles.line, styles.across, { top }]} />
    ))}
  </View>
);

/** Two marks that lie along the horizon, and turn yellow when the phone does too. */
export function Level() {
  // Null hides the marks: before the first reading, without gravity data, or when levelOf finds
  // the phone flat or more than 20 degrees off.
  const [level, setLevel] = useState<number | null>(null);
  useEffect(() => {
    const watching = hasMotionSensor().then((has) =>
      has
        ? watchMotion(({ accelerationIncludingGravity: pull }) => setLevel(pull ? levelOf(pull) : null))
        : undefined,
    );
    // The view may go before the sensor check has answered. Waiting for the same promise stops a
    // watch that begins only afterwards.
    return () => void watching.then((stop) => stop?.());
  }, []);
  if (level === null) return null;
  // Yellow within one degree: 0.6 counts as level, 1 does not.
  const mark = [styles.mark, { backgroundColor: Math.abs(level) < 1 ? '#FFFF00' : '#FFFFFF8C' }];
  return (
    <View style={styles.over}>
      <View style={[styles.marks, { transform: [{ rotate: `${level.toFixed(2)}deg` }] }]}>
        <View style={mark} />
        <View style={mark} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  over: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  line: { position: 'absolute', backgroundColor: '#FFFFFF73' },
  upright: { top: 0, bottom: 0, width: StyleSheet.hairlineWidth },
  across: { left: 0, right: 0, height: StyleSheet.hairlineWidth },
  marks: { flexDirection: 'row', gap: 64 },
  mark: { width: 27, height: 1.5 },
});
