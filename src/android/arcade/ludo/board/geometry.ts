// Where things lie on the board, which is 15 units wide and high.

import type { Point } from '@/platform/geometryTypes';
import type { Seat } from '../../seats';
import { globalTrackIndex, LUDO_HOME_PROGRESS, LUDO_OUTER_MAX } from '../track';

export const UNITS = 15;

/** A point of seat 0's quarter, turned clockwise into another seat's. */
function turned({ x, y }: Point, seat: Seat): Point {
  return seat === 0 ? { x, y } : turned({ x: UNITS - y, y: x }, seat - 1);
}

export const SEATS: Seat[] = [0, 1, 2, 3];

const centreOf = (row: number, column: number): Point => ({ x: column + 0.5, y: row + 0.5 });

const FIRST_QUARTER = [
  ...[1, 2, 3, 4, 5].map((column) => centreOf(6, column)),
  ...[5, 4, 3, 2, 1, 0].map((row) => centreOf(row, 6)),
  ...[7, 8].map((column) => centreOf(0, column)),
];

/** The centres of the 52 shared squares, in playing order. */
export const TRACK = SEATS.flatMap((seat) => FIRST_QUARTER.map((point) => turned(point, seat)));

/** The centres of each seat's five last squares. */
export const LANES = SEATS.map((seat) => [1, 2, 3, 4, 5].map((column) => turned(centreOf(7, column), seat)));

/** The top left corners. */
export const YARDS: Point[] = [
  { x: 0, y: 0 },
  { x: 9, y: 0 },
  { x: 9, y: 9 },
  { x: 0, y: 9 },
];

export const YARD_SLOTS: Point[][] = YARDS.map(({ x, y }) =>
  [1.8, 4.2].flatMap((down) => [1.8, 4.2].map((across) => ({ x: x + across, y: y + down }))),
);

/** The corners of each seat's triangle in the centre. */
export const HOMES = SEATS.map((seat) =>
  [
    { x: 6.05, y: 6.05 },
    { x: 7.5, y: 7.5 },
    { x: 6.05, y: 8.95 },
  ].map((point) => turned(point, seat)),
);

export function chipPoint(seat: Seat, piece: number, progress: number): Point {
  if (progress < 0) return YARD_SLOTS[seat][piece];
  const shared = globalTrackIndex(seat, progress);
  if (shared !== null) return TRACK[shared];
  if (progress < LUDO_HOME_PROGRESS) return LANES[seat][progress - LUDO_OUTER_MAX - 1];
  const { x, y } = turned({ x: 6.4, y: 7.5 }, seat);
  const aside = (piece - 1.5) * 0.28;
  return seat % 2 === 0 ? { x, y: y + aside } : { x: x + aside, y };
}
