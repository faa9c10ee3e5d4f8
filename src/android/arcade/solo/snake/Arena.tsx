/*
 * Turns a snake state into one SVG whose units are cells, so no size in pixels is needed here and
 * the parent's box sets the scale. Cell numbers run row by row and are split into column and row
 * by the column count. Later shapes cover earlier ones, which puts the head above the body and the
 * eyes on top.
 */
import { memo } from 'react';
import { useZuiTheme } from '@/design/theme';
import { Circle, Rect, Svg } from '@/platform/views/svg';
import { GOLD } from '../../ui';
import { STEPS } from '../directions';
import type { SnakeState } from './rules';

const SHIELD = '#22A6B3';

/**
 * Kept apart so that memo can skip the walls on a step that hands in the same array.
 */
const Walls = memo(function Walls({ walls, columns }: Pick<SnakeState, 'walls' | 'columns'>) {
  const { token } = useZuiTheme();
  return walls.map((cell) => (
    <Rect
      key={cell}
      x={(cell % columns) + 0.06}
      y={Math.floor(cell / columns) + 0.06}
      width={0.88}
      height={0.88}
      rx={0.2}
      fill={token('fg2')}
    />
  ));
});

/** The snake and all that lies around it, drawn in cells. */
export function Arena({ game }: { game: SnakeState }) {
  const { token } = useZuiTheme();
  const { columns, rows, body, food, bonus, shieldOrb } = game;
  // With 16 columns, cell 35 lies in column 3 of row 2, so its middle is 3.5, 2.5.
  const middle = (cell: number) => ({ cx: (cell % columns) + 0.5, cy: Math.floor(cell / columns) + 0.5 });
  const head = middle(body[0]);
  // The eyes tell the head from the food, and look into a turn as soon as it is asked for.
  const [dx, dy] = STEPS[game.queued[0] ?? game.direction];
  // The body thins towards the tail: of four parts the last has a radius of 0.36 - 0.06 = 0.3.
  // Eyes sit 0.15 ahead of the middle and 0.19 to either side, and swapping dx and dy turns that
  // pair across the direction.
  return (
    <Svg width="100%" height="100%" viewBox={`0 0 ${columns} ${rows}`} style={{ pointerEvents: 'none' }}>
      <Walls walls={game.walls} columns={columns} />
      {food !== null && <Circle {...middle(food)} r={0.38} fill={token('accent-ink')} />}
      {bonus && <Circle {...middle(bonus.cell)} r={0.45} fill={GOLD} />}
      {shieldOrb && <Circle {...middle(shieldOrb.cell)} r={0.4} fill={SHIELD} />}
      {body.map(
        (cell, i) =>
          i > 0 && (
            <Circle key={i} {...middle(cell)} r={0.36 - (0.08 * i) / body.length} fill={token('fg')} />
          ),
      )}
      <Circle {...head} r={0.46} fill={token('accent')} />
      {[-0.19, 0.19].map((side) => (
        <Circle
          key={side}
          cx={head.cx + 0.15 * dx + side * dy}
          cy={head.cy + 0.15 * dy + side * dx}
          r={0.1}
          fill={token('on-accent')}
        />
      ))}
    </Svg>
  );
}
