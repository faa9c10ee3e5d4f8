/*
 * Draws one state of the game and changes nothing in it: the cells that are left, and each running
 * shooter where its progress puts it on the track. The parent hands in a new state on each beat,
 * and the glide to the new point lasts just as long, so separate steps look like one steady run.
 * Cells and track points are both worked out from the board's side and the same margin, so they
 * scale together.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useZuiTheme } from '@/design/theme';
import { Glide } from '@/platform/motion/animated';
import { Lively, useMotion } from '../../ui';
import { Figure } from '../host';
import { type FlowState, flowLevel, GRID } from './rules';
import { MARGIN, trackPoint } from './track';

/**
 * Indexed by the colour numbers 0 to 5 of cells and shooters alike, so its length has to keep up
 * with FLOW_COLORS.
 */
export const FLOW_PALETTE = ['#E86BA7', '#E5484D', '#22A6B3', '#2F9E6B', '#E9A100', '#8A5CFF'];

/** Milliseconds from one step of the shooters to the next; they glide in between. */
export const BEAT = 50;

const RUNNER = 24;

/** The mosaic, and the shooters on their way around it. */
export function FlowBoard({ state: { level, grid, running }, side }: { state: FlowState; side: number }) {
  const { token } = useZuiTheme();
  const { reverse } = flowLevel(level);
  // A board of 340 leaves 284 between the margins, or 28.4 for a cell.
  const size = (side - 2 * MARGIN) / GRID;
  return (
    <View aria-hidden style={[styles.board, { width: side, height: side }]}>
      <View style={[styles.track, { borderColor: token('border') }]} />
      {grid.map(
        (color, cell) => color !== null && <Pixel key={cell} cell={cell} color={color} size={size} />,
      )}
      {running.map(({ id, color, ammo, progress }) => (
        <Glide
          key={id}
          to={trackPoint(progress, reverse, side)}
          duration={BEAT}
          ease="linear"
          style={[styles.runner, { backgroundColor: FLOW_PALETTE[color], borderColor: token('bg2') }]}
        >
          <Figure value={ammo} size={10} color="#FFFFFF" />
        </Glide>
      ))}
    </View>
  );
}

/**
 * Its props are plain numbers, so memo skips the cells that a beat leaves alone. A cell that is
 * hit becomes null in the grid and its Pixel unmounts, which is what sets off the burst.
 */
const Pixel = memo(function Pixel({ cell, color, size }: { cell: number; color: number; size: number }) {
  const { burst } = useMotion();
  return (
    <Lively
      exiting={burst}
      style={[
        styles.pixel,
        {
          left: MARGIN + (cell % GRID) * size + 1,
          top: MARGIN + Math.floor(cell / GRID) * size + 1,
          width: size - 2,
          height: size - 2,
          backgroundColor: FLOW_PALETTE[color],
        },
      ]}
    />
  );
});

const styles = StyleSheet.create({
  board: { alignSelf: 'center' },
  track: {
    position: 'absolute',
    left: 6,
    top: 6,
    right: 6,
    bottom: 6,
    borderWidth: 2,
    borderRadius: 22,
    borderStyle: 'dashed',
  },
  pixel: { position: 'absolute', borderRadius: 4 },
  runner: {
    position: 'absolute',
    left: -RUNNER / 2,
    top: -RUNNER / 2,
    width: RUNNER,
    height: RUNNER,
    borderRadius: RUNNER / 2,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
