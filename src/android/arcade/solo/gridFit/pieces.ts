// The pieces of the tray, and how often each is drawn.

import { type Random, randomInt } from '@/core/random';
import type { Difficulty } from '../../difficulty';

export interface BlockPiece {
  /** The filled cells, from the piece's top left corner. */
  cells: readonly (readonly [x: number, y: number])[];
  /**
   * Width and height span the whole pattern, empty corners included; dragging centres the piece by
   * them.
   */
  width: number;
  height: number;
  /** 1 to 6. */
  color: number;
  /**
   * A used piece stays in the tray with this set, so the other slots keep their numbers.
   */
  placed: boolean;
}

export const COLORS = 6;

/** Rows from the top, parted by slashes; then the weight on easy, normal and hard. */
export const BLOCK_SHAPES: readonly (readonly [string, number, number, number])[] = [
  ['#', 10, 6, 3],
  ['##', 10, 8, 5],
  ['#/#', 10, 8, 5],
  ['###', 10, 10, 8],
  ['#/#/#', 10, 10, 8],
  ['####', 5, 8, 10],
  ['#/#/#/#', 5, 8, 10],
  ['#####', 2, 5, 9],
  ['#/#/#/#/#', 2, 5, 9],
  ['##/##', 12, 12, 10],
  ['###/###', 3, 6, 9],
  ['##/##/##', 3, 6, 9],
  ['###/###/###', 2, 5, 10],
  ['#/##', 8, 8, 6],
  ['.#/##', 8, 8, 6],
  ['##/#', 8, 8, 6],
  ['##/.#', 8, 8, 6],
  ['#/#/###', 2, 5, 9],
  ['..#/..#/###', 2, 5, 9],
  ['###/.#', 5, 7, 8],
  ['.#/###', 5, 7, 8],
  ['##/.##', 3, 6, 8],
  ['.##/##', 3, 6, 8],
];

type Shape = Pick<BlockPiece, 'cells' | 'width' | 'height'>;

/**
 * A dot only shifts what follows: .#/## gives [1, 0], [0, 1], [1, 1]. Rows may differ in length,
 * as in #/##, so the longest sets the width.
 */
function shapeOf(pattern: string): Shape {
  const rows = pattern.split('/');
  const cells = rows.flatMap((row, y) =>
    [...row].flatMap((mark, x) => (mark === '#' ? [[x, y] as const] : [])),
  );
  return { cells, width: Math.max(...rows.map((row) => row.length)), height: rows.length };
}

/**
 * Parsed once and kept in the order of BLOCK_SHAPES, as is each weight list; randomPiece uses one
 * index for both.
 */
const SHAPES = BLOCK_SHAPES.map(([pattern]) => shapeOf(pattern));

/**
 * Column 0 holds the pattern, so the weights start at 1.
 */
const weights = (column: 1 | 2 | 3): number[] => BLOCK_SHAPES.map((shape) => shape[column]);
const WEIGHTS: Record<Difficulty, number[]> = { easy: weights(1), normal: weights(2), hard: weights(3) };

const colored = (shape: Shape, random: Random): BlockPiece => ({
  ...shape,
  color: 1 + randomInt(COLORS, random),
  placed: false,
});

/**
 * Draws a number below the sum of the weights and subtracts them in turn until it falls below
 * zero. On hard, 7 becomes 4 after # (3) and -1 after ## (5), so ## is drawn. As the number is
 * below the sum, some shape is always found.
 */
export function randomPiece(difficulty: Difficulty, random: Random): BlockPiece {
  const table = WEIGHTS[difficulty];
  let n = randomInt(
    table.reduce((sum, weight) => sum + weight, 0),
    random,
  );
  const index = table.findIndex((weight) => {
    n -= weight;
    return n < 0;
  });
  return colored(SHAPES[index], random);
}

/** One piece of every shape. */
export const everyPiece = (random: Random): BlockPiece[] => SHAPES.map((shape) => colored(shape, random));
