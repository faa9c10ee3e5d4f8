/*
 * Draws the belt and carries its blocks around it. The phase and the blocks' spacing live in a
 * ref, so a frame advances them and moves the puppets without a render.
 */
import { useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { BLOCK_COLORS } from '@/android/arcade/kit/colors';
import { useFrames } from '@/core/time/whileShown';
import { useZuiTheme } from '@/design/theme';
import { Puppet, usePuppets } from '@/platform/motion/puppets';
import { beltPoint, type Spacing, spaced, TRACK_HEIGHT } from './belt';
import type { BeltBlock } from './rules';

const BLOCK = 16;

export interface TrackProps {
  belt: readonly BeltBlock[];
  width: number;
  /** Laps per second, below zero for a belt that runs backwards. */
  speed: number;
  running: boolean;
}

/** The belt. Its blocks are moved in place: a phone would paint a drawing of them anew, all of it, for every frame. */
export function Track({ belt, width, speed, running }: TrackProps) {
  const { token } = useZuiTheme();
  const puppets = usePuppets();
  const motion = useRef({ phase: 0, spacing: new Map() as Spacing });

  // A block without a spacing yet, and every block once the belt stands still, takes its even
  // place: the third of 4 at phase 0.1 lies at 0.1 + 2 / 4 = 0.6 laps.
  function poseOf({ id }: BeltBlock, place: number) {
    const { phase, spacing } = motion.current;
    const { x, y } = beltPoint(phase + ((running ? spacing.get(id) : null) ?? place / belt.length), width);
    return { transform: `translate(${x.toFixed(2)}px, ${y.toFixed(2)}px)` };
  }
  const draw = () =>
    puppets.move(Object.fromEntries(belt.map((block, place) => [block.id, poseOf(block, place)])));
  // Runs after every render, before it is painted: a belt that stands still has no next frame to
  // put its blocks right.
  useLayoutEffect(draw);
  useFrames((seconds) => {
    const { phase, spacing } = motion.current;
    // The phase may grow or fall without end, as `beltPoint` uses only its fraction. Blocks that
    // have left the belt drop out of the new spacing.
    motion.current = { phase: phase + speed * seconds, spacing: spaced(belt, spacing, seconds) };
    draw();
  }, running);

  return (
    <View aria-hidden style={{ width, height: TRACK_HEIGHT }}>
      <View style={[styles.track, { borderColor: token('border') }]} />
      {belt.map((block, place) => (
        <Puppet
          key={block.id}
          puppets={puppets}
          name={`${block.id}`}
          first={poseOf(block, place)}
          style={[styles.block, { backgroundColor: BLOCK_COLORS[block.color] }]}
        />
      ))}
    </View>
  );
}

/**
 * The border's middle lies 12 + 16 / 2 = 20 from the edge, on the path of the blocks' middles.
 */
const styles = StyleSheet.create({
  track: { position: 'absolute', inset: 20 - BLOCK / 2, borderWidth: BLOCK, borderRadius: 18 + BLOCK / 2 },
  block: {
    position: 'absolute',
    left: -BLOCK / 2,
    top: -BLOCK / 2,
    width: BLOCK,
    height: BLOCK,
    borderRadius: 4,
  },
});
