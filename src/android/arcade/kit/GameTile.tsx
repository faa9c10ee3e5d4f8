/*
 * Draws a game's emblem in the middle of a rounded, dotted square. The game is looked up twice,
 * once for the tint of the edge and dots and once for the shapes of the emblem. The dots are one
 * path, built when the module loads and shared by all tiles, which the view box scales to each
 * size. An active tile uses the accent colours instead, and its tint is not seen.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useZuiTheme, zuiAlpha } from '@/design/theme';
import { Path, Svg } from '@/platform/views/svg';
import { gameFacts } from '../catalogue';
import { circlePath, emblemOf } from './emblemShapes';

/**
 * A game without facts of its own takes the tint of 'other'.
 */
const familyTint = (game: string, accent: string) =>
  ({ classic: accent, grid: '#3B82F6', other: '#8A5CFF' })[gameFacts(game)?.tile ?? 'other'];

/**
 * Thirteen places from 10 to 90, rounded to two decimals: step 1 is 10 + 80 / 12, so 16.67.
 * Crossed with themselves they give 169 dots.
 */
const PLACES = Array.from({ length: 13 }, (_, step) => Math.round((10 + (step * 80) / 12) * 100) / 100);
const DOTS = PLACES.flatMap((y) => PLACES.map((x) => circlePath(x, y, 1.1))).join('');

function Emblem({ game, size, ink }: { game: string; size: number; ink: string }) {
  return (
    <Svg width={size} height={size} viewBox="0 0 100 100">
      {emblemOf(game).map(({ path, line, soft, opacity, cut, transform }, index) => {
        // A cut shape is the same grey whatever the ink. A shape with `line` is only stroked,
        // while one with `soft` is filled and also stroked in the same colour, which rounds its
        // corners.
        const color = cut ? '#808080' : ink;
        return (
          <Path
            key={index}
            d={path}
            fill={line ? 'none' : color}
            stroke={line || soft ? color : 'none'}
            strokeWidth={line ?? soft}
            strokeLinecap="round"
            strokeLinejoin="round"
            opacity={opacity}
            transform={transform}
          />
        );
      })}
    </Svg>
  );
}

export interface GameTileProps {
  game: string;
  size: number;
  active?: boolean;
}

/** A game's emblem on a dotted square in the tint of its family. */
export const GameTile = memo(function GameTile({ game, size, active = false }: GameTileProps) {
  const { token } = useZuiTheme();
  const tint = familyTint(game, token('accent'));
  return (
    <View
      aria-hidden
      style={[
        styles.tile,
        {
          width: size,
          height: size,
          borderRadius: Math.min(16, 0.24 * size),
          backgroundColor: token(active ? 'accent' : 'bg2'),
          borderColor: active ? token('accent') : zuiAlpha(tint, 0.3),
        },
      ]}
    >
      <View style={StyleSheet.absoluteFill}>
        <Svg width={size - 2} height={size - 2} viewBox="0 0 100 100">
          <Path d={DOTS} fill={active ? token('on-accent') : tint} opacity={0.17} />
        </Svg>
      </View>
      <View>
        <Emblem game={game} size={0.56 * size} ink={token(active ? 'on-accent' : 'fg')} />
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  tile: { borderWidth: 1, alignItems: 'center', justifyContent: 'center' },
});
