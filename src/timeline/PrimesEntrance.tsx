/*
 * Plays a timed overlay and reports two moments to its parent: when the screen is covered and when
 * the overlay can go. Three keyframe animations start together once the reduced-motion setting is
 * known, and two timers with the same durations make the reports. A tap or reduced motion skips
 * ahead and reports both at once. Each report is made at most once, with `onCovered` before
 * `onDone`.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useLatest } from '@/core/latest';
import { PrimesMark } from '@/design/icons/marks';
import { useZuiTheme } from '@/design/theme';
import { Keyframes } from '@/platform/motion/animated';
import { isReduceMotionOn } from '@/platform/motion/reduceMotion';
import { Tap } from '@/platform/touch/tap';

const GROW_MS = 380;
const FADE_MS = 220;
const WHOLE = GROW_MS + FADE_MS;

/**
 * Stays opaque while the mark grows: 380 of 600 ms is about 0.63 of the run. The last 220 ms fade
 * it out.
 */
const leaving = [
  { at: 0, opacity: 1 },
  { at: GROW_MS / WHOLE, opacity: 1 },
  { at: 1, opacity: 0 },
];
/**
 * This background does the covering. It is opaque at 380 ms, just when the `cover` timer is due.
 */
const filling = [
  { at: 0, opacity: 0 },
  { at: 1, opacity: 1 },
];
const growing = [
  { at: 0, scale: 0.3 },
  { at: 1, scale: 4.3 },
];

export interface PrimesEntranceProps {
  /** The screen is covered: what lies behind may change now. */
  onCovered: () => void;
  onDone: () => void;
}

/** The way into the Primes tab: their mark grows over the whole screen and gives way to the tab behind it. */
export function PrimesEntrance({ onCovered, onDone }: PrimesEntranceProps) {
  const theme = useZuiTheme();
  const [moving, setMoving] = useState(false);
  // A ref, because the timers and a tap can both arrive and must see the flags at once, without a
  // redraw.
  const told = useRef({ covered: false, done: false });

  const cover = useLatest(() => {
    if (told.current.covered) return;
    told.current.covered = true;
    onCovered();
  });
  // Calls `cover` first, so a tap at 100 ms still reports the covered screen before the end.
  // Timers that fire later find both flags set.
  const end = useLatest(() => {
    cover();
    if (told.current.done) return;
    told.current.done = true;
    onDone();
  });

  useEffect(() => {
    let mounted = true;
    let timers: ReturnType<typeof setTimeout>[] = [];
    isReduceMotionOn().then((still) => {
      // The setting arrives asynchronously. If the overlay is gone by then, no timer may start,
      // since the cleanup has already run.
      if (!mounted) return;
      if (still) return end();
      setMoving(true);
      timers = [setTimeout(cover, GROW_MS), setTimeout(end, WHOLE)];
    });
    return () => {
      mounted = false;
      timers.forEach(clearTimeout);
    };
  }, [cover, end]);

  return (
    <Keyframes frames={leaving} duration={WHOLE} running={moving} style={styles.layer}>
      <Keyframes
        frames={filling}
        duration={GROW_MS}
        ease="ease-in-out"
        running={moving}
        style={[styles.background, { backgroundColor: theme.token('bg') }]}
      />
      <Tap role="button" label="Skip" onPress={end} style={styles.button}>
        <Keyframes
          frames={growing}
          duration={GROW_MS}
          ease="ease-in-out"
          running={moving}
          style={styles.small}
        >
          <PrimesMark size={96} />
        </Keyframes>
      </Tap>
    </Keyframes>
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, zIndex: 100, overflow: 'hidden' },
  background: { ...StyleSheet.absoluteFill, opacity: 0 },
  button: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  small: { transform: [{ scale: 0.3 }] },
});
