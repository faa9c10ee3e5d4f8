// What is on the board, and how the player and the ghosts move along its lanes.
// Places are in tiles (a whole number is the middle of one), times in seconds of play.
import { type Direction, STEPS } from '../directions';
import { COLS, ROWS, TUNNEL_ROW } from './mazes';

export type GhostMode = 'house' | 'exiting' | 'active' | 'frightened' | 'eaten';

export interface Place {
  x: number;
  y: number;
}

export interface ChompGhost extends Place {
  direction: Direction;
  mode: GhostMode;
  /** When it may leave the house. */
  release: number;
  /** The tile where it last chose its way, -1 for none. */
  decided: number;
}

export interface ChompState extends Place {
  level: number;
  score: number;
  lives: number;
  /** The maze's characters row by row, without the dots already eaten. */
  tiles: readonly string[];
  /** Dots and pellets still there, and those eaten in this maze. */
  left: number;
  eaten: number;
  direction: Direction;
  /** The way that the player last asked for. */
  queued: Direction;
  ghosts: readonly ChompGhost[];
  time: number;
  levelStart: number;
  /** Until when the ghosts are frightened, the game pauses or the fruit shows; 0 when they do not. */
  frightUntil: number;
  deadUntil: number;
  clearedUntil: number;
  fruitUntil: number;
  /** Points for the next ghost. */
  ghostPoints: number;
  /** Fruits shown in this maze. */
  fruits: number;
  over: boolean;
}

export type Mover = GhostMode | 'player';

/** Plain products, which every engine rounds alike: powers and `Math.hypot` may differ in the last digit. */
export function squaredDistance(a: Place, b: Place): number {
  const dx = a.x - b.x;
  const dy = a.y - b.y;
  return dx * dx + dy * dy;
}

export const distance = (a: Place, b: Place): number => Math.sqrt(squaredDistance(a, b));

export const tileOf = ({ x, y }: Place): Place => ({ x: Math.round(x), y: Math.round(y) });

function tileAt(tiles: readonly string[], { x, y }: Place): string {
  if (y < 0 || y >= ROWS) return '#';
  if (x < 0 || x >= COLS) return y === TUNNEL_ROW ? ' ' : '#';
  return tiles[y * COLS + x];
}

/** Whether the tile next to `from` is open to the mover. */
export function isOpen(tiles: readonly string[], from: Place, direction: Direction, mover: Mover): boolean {
  const [dx, dy] = STEPS[direction];
  const tile = tileAt(tiles, { x: from.x + dx, y: from.y + dy });
  if (tile === '#' || tile === 'X') return false;
  const isHouse = tile === '-' || tile === 'G';
  return !isHouse || mover === 'eaten' || mover === 'exiting' || mover === 'house';
}

/** One move along the lane, up to the middle of the tile in front of a wall. */
export function advance(
  tiles: readonly string[],
  from: Place,
  direction: Direction,
  length: number,
  mover: Mover,
): Place & { blocked: boolean } {
  const tile = tileOf(from);
  const [dx, dy] = STEPS[direction];
  let x = dx === 0 ? tile.x : from.x + dx * length;
  let y = dy === 0 ? tile.y : from.y + dy * length;
  const blocked = (x - tile.x) * dx + (y - tile.y) * dy > 0 && !isOpen(tiles, tile, direction, mover);
  if (blocked) ({ x, y } = tile);
  if (Math.round(y) === TUNNEL_ROW) {
    if (x < -0.5) x = COLS - 0.5;
    else if (x > COLS - 0.5) x = -0.5;
  }
  return { x, y, blocked };
}
