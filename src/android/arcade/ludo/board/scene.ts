// What the board shows of a match: who may act, where the pieces stand, and where they would land.

import type { Pair } from '@/design/sentence';
import type { Point } from '@/platform/geometryTypes';
import { areTeammates, type Seat } from '../../seats';
import { type ArcadeRoom, eventLine } from '../../table/room';
import type { LudoEvent, LudoState } from '../rules';
import { toldOf } from '../story';
import { globalTrackIndex, LUDO_HOME_PROGRESS, LUDO_SAFE_GLOBAL, LUDO_YARD, progressAfter } from '../track';
import { chipPoint } from './geometry';

export type LudoRoom = ArcadeRoom<LudoState>;
type Tokens = LudoState['tokens'];

/** `free`: the table takes a move from the viewer now. */
export function turnOf(
  { status, mySeat, state, legalTokens = [], controllingSeat }: LudoRoom,
  free: boolean,
) {
  const mine = status === 'playing' && state.turnSeat === mySeat && !state.forfeitedSeats.includes(mySeat);
  return {
    mine,
    canRoll: mine && free && state.phase === 'roll',
    legal: mine && free && state.phase === 'move' ? legalTokens : [],
    movingSeat: controllingSeat ?? mySeat,
  };
}

/** One step of the walk. Whoever leaves the yard or is sent back to it jumps. */
export const stepToward = (shown: Tokens, tokens: Tokens): Tokens =>
  Object.fromEntries(
    Object.entries(tokens).map(([seat, targets]) => [
      seat,
      targets.map((target, piece) => {
        const at = shown[Number(seat)]?.[piece] ?? target;
        return at >= 0 && at < target ? at + 1 : target;
      }),
    ]),
  );

export interface Chip extends Point {
  seat: Seat;
  piece: number;
  home: boolean;
}

/** Pieces that share a square stand a little apart. */
export function chipsOf(seats: Seat[], tokens: Tokens): Chip[] {
  const taken: Point[] = [];
  return seats.flatMap((seat) =>
    tokens[seat].map((progress, piece) => {
      const point = chipPoint(seat, piece, progress);
      const earlier = taken.filter(({ x, y }) => x === point.x && y === point.y).length;
      taken.push(point);
      const [dx, dy] = earlier === 0 ? [0, 0] : [earlier % 2 ? -0.16 : 0.16, earlier === 1 ? 0.14 : -0.14];
      return { seat, piece, home: progress === LUDO_HOME_PROGRESS, x: point.x + dx, y: point.y + dy };
    }),
  );
}

/** How far from a piece a finger may come down, in units. */
const REACH = 0.75;

/** Where a finger means this piece: no further than half way to the next one that may move. */
export function touchAround({ x, y }: Point, movable: Point[]) {
  const reach = { left: REACH, right: REACH, top: REACH, bottom: REACH };
  for (const other of movable) {
    const [dx, dy] = [other.x - x, other.y - y];
    const apart = Math.max(Math.abs(dx), Math.abs(dy));
    // From one square they make the same move.
    if (apart < 0.5) continue;
    const side = Math.abs(dx) === apart ? (dx > 0 ? 'right' : 'left') : dy > 0 ? 'bottom' : 'top';
    reach[side] = Math.min(reach[side], apart / 2);
  }
  const { left, right, top, bottom } = reach;
  return { left: x - left, top: y - top, width: left + right, height: top + bottom };
}

export type Landing = 'home' | 'capture' | 'safe' | 'plain';

function landingAt(state: LudoState, seat: Seat, progress: number): Landing {
  if (progress === LUDO_HOME_PROGRESS) return 'home';
  const square = globalTrackIndex(seat, progress);
  if (square === null) return 'plain';
  if (LUDO_SAFE_GLOBAL.has(square)) return 'safe';
  // Two pieces of one seat guard each other.
  const standsAlone = (other: Seat) =>
    state.tokens[other].filter((at) => globalTrackIndex(other, at) === square).length === 1;
  const rivals = state.activeSeats.filter((other) => other !== seat && !areTeammates(state, seat, other));
  return rivals.some(standsAlone) ? 'capture' : 'plain';
}

/** Where the die would take each of these pieces, and what it would find there. */
export function markersOf(state: LudoState, seat: Seat | null, pieces: number[]) {
  const { dice } = state;
  if (seat === null || dice === null) return [];
  return pieces.map((piece) => {
    const to = progressAfter(state.tokens[seat][piece], dice);
    return { piece, landing: landingAt(state, seat, to), ...chipPoint(seat, piece, to) };
  });
}

export const piecesHome = ({ tokens }: LudoState, seat: Seat): string =>
  `${tokens[seat]?.filter((progress) => progress === LUDO_HOME_PROGRESS).length ?? 0}/4`;

/** How many steps each piece on the board has gone. */
export const piecesOut = ({ tokens }: LudoState, seat: Seat): number[] =>
  tokens[seat]?.filter((progress) => progress !== LUDO_YARD && progress !== LUDO_HOME_PROGRESS) ?? [];

/** The log forgets its oldest entries, and then knows only a lower bound. */
export function sixesOf({ events }: LudoState, seat: Seat): string {
  const sixes = events.filter((event) => event.seat === seat && event.kind === 'roll' && event.dice === 6);
  return `${events[0]?.seq > 1 ? '≥' : ''}${sixes.length}`;
}

export const lineOf = (event: Pick<LudoEvent, 'text' | 'told' | 'kind' | 'dice'>): Pair =>
  eventLine({ text: event.text, told: toldOf(event) });
