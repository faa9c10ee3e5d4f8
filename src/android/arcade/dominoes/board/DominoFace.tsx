/*
 * Draws one domino as an SVG of two square halves, upright or lying. Positions are given as across
 * and along the tile, and `at` alone turns them into x and y, so pips and dividing line share the
 * same code for both directions. Every length but the thin strokes and their limits grows with
 * `unit`.
 */
import { memo } from 'react';
import { View } from 'react-native';
import { useZuiTheme } from '@/design/theme';
import { Path, Rect, Svg } from '@/platform/views/svg';
import { PIPS } from '../../kit/pips';

const INK = '#17171A';
const GRID = [0.24, 0.5, 0.76];

interface DominoFaceProps {
  /** The top or left half. */
  first: number;
  second: number;
  vertical: boolean;
  /** The side of one half. */
  unit: number;
  marked?: boolean;
}

export const DominoFace = memo(function DominoFace({
  first,
  second,
  vertical,
  unit,
  marked = false,
}: DominoFaceProps) {
  const { token } = useZuiTheme();
  const [width, height] = vertical ? [unit, 2 * unit] : [2 * unit, unit];
  // With a unit of 34, the middle of the second half is 0.5 across and 1.5 along: `17 51` upright,
  // `51 17` lying.
  const at = (across: number, along: number) =>
    vertical ? `${across * unit} ${along * unit}` : `${along * unit} ${across * unit}`;
  const r = 0.095 * unit;
  // A circle in relative commands: from the centre one radius to the left, then two half circles
  // there and back. Being relative, it can follow any `M` point.
  const dot = `m${-r} 0a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0z`;
  const pips = [first, second].flatMap((value, half) =>
    PIPS[value].map(([column, row]) => `M${at(GRID[column], half + GRID[row])}${dot}`),
  );
  const outline = marked
    ? { stroke: token('accent'), strokeWidth: Math.max(1.8, 0.1 * unit) }
    : { stroke: INK, strokeOpacity: 0.35, strokeWidth: 0.8 };
  // A tiny tile needs the room for its pips, and a thick outline must not be cut off.
  const inset = Math.max(Math.min(1, unit / 20), outline.strokeWidth / 2);
  return (
    <View accessible role="img" aria-label={`${first} ${second}`}>
      <Svg width={width} height={height}>
        <Rect
          x={inset}
          y={inset}
          width={width - 2 * inset}
          height={height - 2 * inset}
          rx={0.18 * unit}
          fill="#F4EFE2"
          {...outline}
        />
        <Path d={`M${at(0.16, 1)}L${at(0.84, 1)}`} stroke={INK} strokeOpacity={0.55} />
        {pips.length > 0 && <Path d={pips.join('')} fill={INK} />}
      </Svg>
    </View>
  );
});
