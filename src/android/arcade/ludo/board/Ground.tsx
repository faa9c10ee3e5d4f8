/*
 * Draws the still part of the board as one SVG, measured in board units and scaled to the given
 * width. The path strings for shared squares and stars are built once, when the module loads,
 * because they depend on the geometry alone. On a render the theme gives the neutral colours, and
 * each seat's group sets its tint once for the shapes inside it. Later shapes cover earlier ones,
 * so the seats' tints lie over the neutral squares and the stars over both.
 */
import { memo } from 'react';
import { useZuiTheme } from '@/design/theme';
import type { Point } from '@/platform/geometryTypes';
import { Circle, G, Path, Rect, Svg } from '@/platform/views/svg';
import type { Seat } from '../../seats';
import { LUDO_SAFE_GLOBAL, LUDO_START_OFFSETS } from '../track';
import { SEAT_TINTS } from './colors';
import { HOMES, LANES, SEATS, TRACK, UNITS, YARD_SLOTS, YARDS } from './geometry';

// All squares of one colour are one path: the ground is some twenty shapes instead of a hundred.
const corner = (dx: number, dy: number) => `a.16 .16 0 0 1 ${dx * 0.16} ${dy * 0.16}`;
/**
 * Starts at the left end of the top edge and runs clockwise. Each side is .58 + 2 × .16 = .9 long,
 * which leaves a gap of .1 between neighbouring squares.
 */
const SQUARE = `h.58${corner(1, 1)}v.58${corner(-1, 1)}h-.58${corner(-1, -1)}v-.58${corner(1, -1)}z`;
const squares = (centres: Point[]) => centres.map(({ x, y }) => `M${x} ${y}m-.29 -.45${SQUARE}`).join('');

/**
 * Relative moves from a square's centre, so one string serves wherever an absolute M comes first.
 * The four tips lie .3 from the centre.
 */
const STAR = 'm0 -.3l.11 .19 .19 .11 -.19 .11 -.11 .19 -.11 -.19 -.19 -.11 .19 -.11z';
const STARS = [...LUDO_SAFE_GLOBAL].map((index) => `M${TRACK[index].x} ${TRACK[index].y}${STAR}`).join('');
const SHARED = squares(TRACK);

interface GroundProps {
  /**
   * Searched for each seat's digit, which works because seats are single digits: "02" holds 0 and
   * 2. As a string it also compares by value in memo.
   */
  width: number;
  /** The seats in play, joined: a list would be another one in every room. */
  seats: string;
  turnSeat: Seat | null;
}

/** Yards, track, lanes and centre. */
export const Ground = memo(function Ground({ width, seats, turnSeat }: GroundProps) {
  const { token } = useZuiTheme();
  const surface = token('bg2');
  return (
    <Svg width={width} height={width} viewBox={`0 0 ${UNITS} ${UNITS}`}>
      <Path d={SHARED} fill={surface} stroke={token('border')} strokeWidth={0.05} />
      <Rect x={6.05} y={6.05} width={2.9} height={2.9} fill={surface} />
      {SEATS.map((seat) => {
        const inPlay = seats.includes(String(seat));
        const onTurn = seat === turnSeat;
        // Picks the opacity for a seat in play or for an empty one. The yard asks onTurn first, so
        // the seat on turn gets its full outline whatever this returns.
        const strength = (playing: number, empty: number) => (inPlay ? playing : empty);
        return (
          <G key={seat} fill={SEAT_TINTS[seat]} stroke={SEAT_TINTS[seat]} strokeWidth={0.05}>
            <Rect
              x={YARDS[seat].x + 0.08}
              y={YARDS[seat].y + 0.08}
              width={5.84}
              height={5.84}
              rx={0.5}
              fillOpacity={onTurn ? 0.2 : strength(0.1, 0.03)}
              strokeOpacity={onTurn ? 1 : strength(0.45, 0.15)}
              strokeWidth={onTurn ? 0.09 : 0.05}
            />
            {YARD_SLOTS[seat].map(({ x, y }, slot) => (
              <Circle key={slot} cx={x} cy={y} r={0.58} fill={surface} strokeOpacity={strength(0.6, 0.18)} />
            ))}
            <Path d={squares([TRACK[LUDO_START_OFFSETS[seat]]])} fillOpacity={0.28} />
            <Path
              d={squares(LANES[seat])}
              fillOpacity={strength(0.26, 0.07)}
              strokeOpacity={strength(0.7, 0.2)}
            />
            <Path
              d={`M${HOMES[seat].map(({ x, y }) => `${x} ${y}`).join('L')}z`}
              fillOpacity={strength(0.3, 0.08)}
              stroke="none"
            />
          </G>
        );
      })}
      <Path d={STARS} fill={token('fg')} fillOpacity={0.5} />
      <Path
        d="M7.5 6.94l.56 .56 -.56 .56 -.56 -.56z"
        fill={surface}
        stroke={token('border')}
        strokeWidth={0.05}
      />
      <Circle cx={7.5} cy={7.5} r={0.11} fill={token('accent')} />
    </Svg>
  );
});
