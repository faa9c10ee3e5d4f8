// Boxes against the tiles of a stage and against each other.
import { type Box, EPS, type JumpRunState, STEP } from './state';

const SOLID = new Set('#SB?PUTt|:^');

export const isSolid = (tile: string): boolean => SOLID.has(tile);

/** Everything outside the map is air. */
export const tileAt = (state: JumpRunState, col: number, row: number): string =>
  col < 0 || row < 0 || col >= state.cols || row >= state.rows ? '.' : state.tiles[row * state.cols + col];

type Span = Pick<Box, 'x' | 'w'>;

export const overlapsAcross = (a: Span, b: Span): boolean => a.x < b.x + b.w - EPS && a.x + a.w > b.x + EPS;

export const overlaps = (a: Box, b: Box): boolean =>
  overlapsAcross(a, b) && a.y < b.y + b.h - EPS && a.y + a.h > b.y + EPS;

export function touchesTile(state: JumpRunState, box: Box, test: (tile: string) => boolean): boolean {
  const lastRow = Math.floor(box.y + box.h - EPS);
  const lastCol = Math.floor(box.x + box.w - EPS);
  for (let row = Math.floor(box.y + EPS); row <= lastRow; row += 1)
    for (let col = Math.floor(box.x + EPS); col <= lastCol; col += 1)
      if (test(tileAt(state, col, row))) return true;
  return false;
}

/** Where a box ends that wants to move across by dx: at the wall in its way, or at the end of the stage. */
export function sweepX(state: JumpRunState, box: Box, dx: number): number {
  const target = Math.min(state.cols - box.w, Math.max(0, box.x + dx));
  if (target === box.x) return target;
  const dir = target > box.x ? 1 : -1;
  const lead = dir > 0 ? box.w : 0;
  const last = Math.floor(target + lead - dir * EPS);
  const top = Math.floor(box.y + EPS);
  const bottom = Math.floor(box.y + box.h - EPS);
  for (let col = Math.floor(box.x + lead - dir * EPS) + dir; dir * (last - col) >= 0; col += dir)
    for (let row = top; row <= bottom; row += 1)
      if (isSolid(tileAt(state, col, row))) return dir > 0 ? col - box.w : col + 1;
  return target;
}

export interface Sweep {
  y: number;
  /** The cells met, as indices into the tiles, from left to right. */
  cells: number[];
  landed: boolean;
}

/**
 * Where a box ends that wants to move by dy. With `oneWay`, bridges and moving platforms hold it from above.
 * A box that stands exactly on a row meets that row again however little it moves down.
 */
export function sweepY(state: JumpRunState, box: Box, dy: number, oneWay: boolean): Sweep {
  if (dy === 0) return { y: box.y, cells: [], landed: false };
  const down = dy > 0;
  const dir = down ? 1 : -1;
  const lead = down ? box.h : 0;
  const last = Math.floor(box.y + dy + lead + dir * EPS);
  const left = Math.floor(box.x + EPS);
  const right = Math.floor(box.x + box.w - EPS);
  let answer: Sweep = { y: box.y + dy, cells: [], landed: false };
  for (let row = Math.floor(box.y + lead - dir * EPS) + dir; dir * (last - row) >= 0; row += dir) {
    const cells: number[] = [];
    for (let col = left; col <= right; col += 1) {
      const tile = tileAt(state, col, row);
      if (isSolid(tile) || (tile === '=' && down && oneWay)) cells.push(row * state.cols + col);
    }
    if (cells.length > 0) {
      answer = { y: down ? row - box.h : row + 1, cells, landed: down };
      break;
    }
  }
  if (!down || !oneWay) return answer;
  for (const platform of state.platforms) {
    const stand = platform.y - box.h;
    const standBefore = stand - platform.vy * STEP;
    if (
      box.y <= Math.max(stand, standBefore) + EPS &&
      stand <= answer.y + EPS &&
      platform.y <= box.y + box.h + dy + EPS &&
      overlapsAcross(box, platform)
    )
      answer = { y: stand, cells: [], landed: true };
  }
  return answer;
}
