/*
 * Covers the screen with falling glyphs until a tap or the timer calls onClose. Each frame stores
 * the clock time, and the position of every column is worked out from that alone, so a dropped
 * frame causes a jump but no drift. Trails get a coarser tick, nine a second, and skip the frames
 * between.
 */
import { memo, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useAfter } from '@/core/time/debounce';
import { useFrames } from '@/core/time/whileShown';
import { useReduceMotion } from '@/platform/motion/reduceMotion';
import { Tap } from '@/platform/touch/tap';
import { green, Mono, WHITE } from '../terminal';
import { glyphAt, upTo } from './rain';

const CELL = 14;
const TRAIL = 16;
const LIFETIME = 6000;

const seconds = () => Date.now() / 1000;

/** Bright code that falls over everything for six seconds. */
export function MatrixRain({ onClose }: { onClose(): void }) {
  const { width, height } = useWindowDimensions();
  const [time, setTime] = useState(seconds);
  // With reduced motion the time stays at its first value and the picture stands still; the timer
  // below closes it all the same.
  useFrames(() => setTime(seconds()), useReduceMotion() === false);

  useAfter(null, LIFETIME, onClose);

  return (
    <Tap role="button" label="Falling code. Tap to close." onPress={onClose} style={styles.overlay}>
      {upTo(width / CELL).map((column) => {
        const speed = 70 + ((37 * column) % 110);
        // At a height of 800 the path is 800 + 224 = 1024 long. Column 2 falls 144 a second, so at
        // time 10 it is at (1440 + 226) % 1024 = 642.
        const head = (time * speed + 113 * column) % (height + TRAIL * CELL);
        return (
          <View
            key={column}
            style={[styles.trail, { left: CELL * column, transform: [{ translateY: head }] }]}
          >
            <Trail column={column} tick={Math.floor(9 * time)} />
          </View>
        );
      })}
    </Tap>
  );
}

/** A frame only moves the trails; their glyphs are drawn again when they change. */
const Trail = memo(function Trail({ column, tick }: { column: number; tick: number }) {
  // The head is white; behind it green falls from 15/16 to 1/16.
  return upTo(TRAIL).map((behind) => (
    <Mono
      key={behind}
      size={13}
      color={behind === 0 ? WHITE : green(1 - behind / TRAIL)}
      allowFontScaling={false}
      style={styles.glyph}
    >
      {glyphAt(column, behind, tick)}
    </Mono>
  ));
});

/**
 * The trail starts 15 cells above the edge, so at 0 just its head shows.
 */
const styles = StyleSheet.create({
  overlay: { ...StyleSheet.absoluteFill, overflow: 'hidden', backgroundColor: 'rgba(0,0,0,0.92)' },
  trail: { position: 'absolute', top: -CELL * (TRAIL - 1), flexDirection: 'column-reverse' },
  glyph: { width: CELL, height: CELL, lineHeight: CELL, textAlign: 'center' },
});
