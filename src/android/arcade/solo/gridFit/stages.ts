// The blocks that a stage starts with.
import { COLORS } from './pieces';

/** Eight rows of eight cells: "." empty, "1" and "2" the stage's two colours. */
export const STAGE_LAYOUTS: readonly string[] = [
  '........ ........ ........ ........ ........ ........ ........ ........',
  '11....11 1......1 ........ ........ ........ ........ 1......1 11....11',
  '........ ........ ...12... ..1221.. ..1221.. ...12... ........ ........',
  '........ ........ 111..111 ........ 222..222 ........ ........ ........',
  '...12... ..1..2.. .2....1. .2....1. ..1..2.. ...21... ........ ........',
  '........ ........ ..1.1... ...1.1.. ..1.1... ...1.1.. ........ ........',
  '........ .111111. ..2222.. ........ ........ ..2222.. .111111. ........',
  '..11.... 11....11 22....22 ........ 22....22 11....11 ..22.... ........',
  '12...... .12..... ..12.... ...12... ....12.. .....12. ......12 ........',
  '........ .1....1. .12...1. .1.2..1. .1..2.1. .1...21. .1....1. ........',
];

/** The stage's grid, row by row. The last colour is left to the pieces. */
export function stageGrid(level: number): number[] {
  const layout = STAGE_LAYOUTS[(level - 1) % STAGE_LAYOUTS.length].replaceAll(' ', '');
  const colors: Record<string, number> = {
    '.': 0,
    '1': 1 + (level % (COLORS - 1)),
    '2': 1 + ((level + 2) % (COLORS - 1)),
  };
  return [...layout].map((mark) => colors[mark]);
}

/** Lines to clear in the stage. */
export const stageTarget = (level: number): number => Math.min(10, 4 + (level - 1));
