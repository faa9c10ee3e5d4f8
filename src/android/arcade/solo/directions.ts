// The four ways of a swipe, a snake or a chase.

export type Direction = 'up' | 'left' | 'down' | 'right';

/** One step of each direction: columns to the right, rows down. */
export const STEPS: Record<Direction, readonly [x: number, y: number]> = {
  up: [0, -1],
  left: [-1, 0],
  down: [0, 1],
  right: [1, 0],
};

export const OPPOSITE: Record<Direction, Direction> = {
  up: 'down',
  left: 'right',
  down: 'up',
  right: 'left',
};
