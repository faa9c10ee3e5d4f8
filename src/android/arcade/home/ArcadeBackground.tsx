/*
 * Paints moving dashes behind the arcade home. Motion readings change only a ref, which renders
 * nothing; a tick every 50 ms then copies the latest tilt into state along with the new time, and
 * that one render redraws the strokes.
 */
import { memo, useCallback, useMemo, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useTicking, useWhileShown } from '@/core/time/whileShown';
import { useReduceMotion } from '@/platform/motion/reduceMotion';
import { watchMotion } from '@/platform/sensors/deviceMotion';
import { Strokes } from '@/platform/views/strokes';
import { useSettings } from '../ui';
import { dashGrid, dashGroups, LEVEL, steer } from './dashField';

const TICK_MS = 50;

/** The home's moving backdrop; tilting the phone steers it. With reduced motion it is a still picture. */
export const ArcadeBackground = memo(function ArcadeBackground() {
  const { width, height } = useWindowDimensions();
  const { reducedMotion } = useSettings();
  // Only an explicit false from the hook lets the dashes move; anything else leaves the first
  // picture standing, with no sensor watched and no ticks.
  const moving = useReduceMotion() === false && !reducedMotion;
  const steering = useRef(LEVEL);
  const [{ time, tilt }, setMoment] = useState({ time: 0, tilt: LEVEL.tilt });

  useWhileShown(
    useCallback(() => {
      if (!moving) return;
      return watchMotion(({ rotation }) => {
        if (rotation) steering.current = steer(steering.current, [rotation.gamma, rotation.beta]);
      });
    }, [moving]),
  );
  // Time grows by 0.05 a tick, so twenty ticks make one second whatever the clock says.
  useTicking(
    () => setMoment({ time: time + TICK_MS / 1000, tilt: steering.current.tilt }),
    moving ? TICK_MS : null,
  );

  const grid = useMemo(() => dashGrid(width, height), [width, height]);
  return (
    <View aria-hidden testID="arcade-backdrop" style={styles.backdrop}>
      <Strokes width={width} height={height} strokes={dashGroups(grid, time, tilt)} />
    </View>
  );
});

const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
});
