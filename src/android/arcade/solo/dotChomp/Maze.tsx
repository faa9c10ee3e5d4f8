/*
 * Draws the state of a maze game and decides nothing about it. Walls and food become two long SVG
 * paths in units of tiles, while the player, ghosts and fruit are separate small drawings. On each
 * frame the Actor wrappers get new transforms, and the memoised drawings inside are left alone as
 * long as their own props stay the same.
 */
import { memo, type ReactNode, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useZuiTheme } from '@/design/theme';
import { Circle, Path, Svg } from '@/platform/views/svg';
import { GOLD } from '../../ui';
import type { Direction } from '../directions';
import type { GhostMode, Place } from './lanes';
import { type ChompState, COLS, FRUIT, ROWS } from './rules';

/**
 * Taken by a ghost's index, so the order goes with the order of the ghosts in the state.
 */
const GHOST_COLORS = ['#E5484D', '#E86BA7', '#22A6B3', '#E9730C'];
const FRIGHTENED = '#3B4BD8';
/**
 * Degrees clockwise from the right, the way the Hero path faces.
 */
const TURNS: Record<Direction, number> = { right: 0, down: 90, left: 180, up: 270 };

type Shapes = Record<string, (column: number, row: number) => string>;

/**
 * Two half circles, starting at the left edge of the disc. A radius of 0.12 in column 3, row 2
 * starts at 3.38, 2.5 and goes 0.24 across and back.
 */
const disc = (radius: number) => (column: number, row: number) =>
  `M${column + 0.5 - radius} ${row + 0.5}a${radius} ${radius} 0 1 0 ${2 * radius} 0a${radius} ${radius} 0 1 0 ${-2 * radius} 0`;

/**
 * A rounded block from 0.12 to 0.88 of its tile, so neighbouring walls keep a gap between them.
 */
const WALLS: Shapes = {
  '#': (column, row) =>
    `M${column + 0.34} ${row + 0.12}h.32a.22 .22 0 0 1 .22 .22v.32a.22 .22 0 0 1 -.22 .22h-.32a.22 .22 0 0 1 -.22 -.22v-.32a.22 .22 0 0 1 .22 -.22z`,
};
const FOOD_AND_DOOR: Shapes = {
  '.': disc(0.12),
  o: disc(0.3),
  '-': (column, row) => `M${column + 0.05} ${row + 0.42}h.9v.16h-.9z`,
};

/**
 * Tiles come as one flat list, row by row, which is why column and row follow from the index. A
 * tile without a shape in the table adds nothing.
 */
const pathOf = (tiles: readonly string[], shapes: Shapes) =>
  tiles.map((tile, index) => shapes[tile]?.(index % COLS, Math.floor(index / COLS)) ?? '').join('');

/** The maze stands still in two drawings; each figure is a small drawing of its own that is only shifted. */
export function Maze({ state, size }: { state: ChompState; size: number }) {
  const { token } = useZuiTheme();
  const { tiles, ghosts } = state;
  // Both paths are rebuilt when the tiles are a new array, never when one is changed in place. The
  // walls then come out as the same string, so their memoised Layer is not drawn again.
  const walls = useMemo(() => pathOf(tiles, WALLS), [tiles]);
  const food = useMemo(() => pathOf(tiles, FOOD_AND_DOOR), [tiles]);
  return (
    <>
      <Layer path={walls} color={token('border')} size={size} />
      <Layer path={food} color={token('fg2')} size={size} />
      {state.fruitUntil > state.time && (
        <Actor at={FRUIT} size={size}>
          <Fruit size={size} />
        </Actor>
      )}
      <Actor at={state} turn={TURNS[state.direction]} size={size}>
        <Hero size={size} />
      </Actor>
      {ghosts.map((ghost, index) => (
        <Actor key={index} at={ghost} size={size}>
          <Ghost size={size} color={GHOST_COLORS[index]} mode={ghost.mode} />
        </Actor>
      ))}
    </>
  );
}

const Layer = memo(function Layer({ path, color, size }: { path: string; color: string; size: number }) {
  return (
    <View style={styles.layer}>
      <Svg width={COLS * size} height={ROWS * size} viewBox={`0 0 ${COLS} ${ROWS}`}>
        <Path d={path} fill={color} />
      </Svg>
    </View>
  );
});

interface ActorProps {
  at: Place;
  turn?: number;
  size: number;
  /** Drawn once: of all that a frame brings, only the place is new. */
  children: ReactNode;
}

function Actor({ at, turn = 0, size, children }: ActorProps) {
  // The shift has to come before the turn; the other way round, the figure would be moved along
  // its turned axes.
  const transform = [{ translateX: at.x * size }, { translateY: at.y * size }, { rotate: `${turn}deg` }];
  return <View style={[styles.layer, { transform }]}>{children}</View>;
}

/**
 * The origin is the middle of the tile, so figures are drawn around 0, 0 and turn about their own
 * centre.
 */
const Drawing = ({ size, children }: { size: number; children: ReactNode }) => (
  <Svg width={size} height={size} viewBox="-0.5 -0.5 1 1">
    {children}
  </Svg>
);

const Fruit = memo(function Fruit({ size }: { size: number }) {
  return (
    <Drawing size={size}>
      <Circle r={0.36} fill={GOLD} />
    </Drawing>
  );
});

const Hero = memo(function Hero({ size }: { size: number }) {
  const { token } = useZuiTheme();
  return (
    <Drawing size={size}>
      <Path d="M0 0L0.4 -0.25A0.47 0.47 0 1 0 0.4 0.25Z" fill={token('accent-ink')} />
    </Drawing>
  );
});

/**
 * An eaten ghost loses its body and keeps its eyes, which are drawn in every mode.
 */
const Ghost = memo(function Ghost({ size, color, mode }: { size: number; color: string; mode: GhostMode }) {
  return (
    <Drawing size={size}>
      {mode !== 'eaten' && (
        <Path
          d="M-0.42 0.42V-0.02A0.42 0.42 0 0 1 0.42 -0.02V0.42L0.21 0.27L0 0.42L-0.21 0.27Z"
          fill={mode === 'frightened' ? FRIGHTENED : color}
        />
      )}
      <Circle cx={-0.15} cy={-0.06} r={0.1} fill="#FFFFFF" />
      <Circle cx={0.15} cy={-0.06} r={0.1} fill="#FFFFFF" />
    </Drawing>
  );
});

const styles = StyleSheet.create({ layer: { position: 'absolute', left: 0, top: 0 } });
