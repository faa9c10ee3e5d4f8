/*
 * Draws columns of dim glyphs behind other content, in two separate movements. A slow tick held in
 * the backdrop changes the glyphs, while each column's fall is handed to Keyframes and needs no
 * render per frame. Speed and starting place come from the column number, so renders agree without
 * stored state.
 */
import { memo, useMemo, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useTicking } from '@/core/time/whileShown';
import { Keyframes } from '@/platform/motion/animated';
import { useReduceMotion } from '@/platform/motion/reduceMotion';
import { Gradient } from '@/platform/views/gradient';
import { green, Mono } from '../terminal';
import { glyphAt, upTo } from './rain';

const CELL = 20;
const TRAIL = 12;
/**
 * Black at both edges and clear from 18% to 80% of the way, so columns fade in and out.
 */
const FADE = { colors: ['#000000', 'rgba(0,0,0,0)', 'rgba(0,0,0,0)', '#000000'], stops: [0, 0.18, 0.8, 1] };

/** Dim code that falls behind the terminal, moved by the animation thread. */
export const CodeRainBackdrop = memo(function CodeRainBackdrop() {
  const { width, height } = useWindowDimensions();
  // Compared strictly: any value but false keeps the rain still.
  const moving = useReduceMotion() === false;
  const [tick, setTick] = useState(0);
  useTicking(() => setTick((count) => count + 1), moving ? 333 : null);
  return (
    <View aria-hidden style={styles.backdrop}>
      {upTo(width / CELL).map((column) => (
        <Column key={column} column={column} height={height} tick={tick} moving={moving} />
      ))}
      <Gradient {...FADE} style={StyleSheet.absoluteFill} />
    </View>
  );
});

interface ColumnProps {
  column: number;
  height: number;
  tick: number;
  moving: boolean;
}

function Column({ column, height, tick, moving }: ColumnProps) {
  // The screen plus one trail, so a column has left the bottom entirely before it starts over.
  const span = height + TRAIL * CELL;
  // Between 26 and 65 a second; column 3 gets 26 + 111 % 40 = 57.
  const speed = 26 + ((37 * column) % 40);
  const offset = (113 * column) % span;
  // Kept between ticks, which would otherwise hand Keyframes a new array about three times a
  // second.
  const frames = useMemo(
    () => [
      { at: 0, y: 0 },
      { at: 1, y: span },
    ],
    [span],
  );
  return (
    <Keyframes
      frames={frames}
      duration={(span / speed) * 1000}
      skip={(offset / speed) * 1000}
      repeat
      running={moving}
      style={[styles.column, { left: CELL * column, transform: [{ translateY: offset }] }]}
    >
      {upTo(TRAIL).map((behind) => (
        <Mono
          key={behind}
          size={15}
          color={green(0.16 * (1 - behind / TRAIL))}
          allowFontScaling={false}
          style={styles.glyph}
        >
          {glyphAt(column, behind, tick)}
        </Mono>
      ))}
    </Keyframes>
  );
}

/**
 * The reversed direction puts glyph 0, the brightest, at the bottom as the head of the trail.
 * Touches pass through the backdrop.
 */
const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  column: { position: 'absolute', top: -230, flexDirection: 'column-reverse' },
  glyph: { width: CELL, height: CELL, lineHeight: CELL, textAlign: 'center' },
});
