/*
 * Draws the Ludo board: the ground, the pieces, dashed rings where legal moves would land, and
 * invisible touch areas over the pieces that may move. Pieces are drawn from a copy of the
 * progress that lags behind and walks square by square, while rings and hints read the real state.
 * Places are reckoned in board units and turned into pixels by `unit`. With reduced motion the
 * walk is skipped and pieces jump to their places.
 */
import { memo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTicking } from '@/core/time/whileShown';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Glide } from '@/platform/motion/animated';
import { Tap } from '@/platform/touch/tap';
import { Circle, G, Svg } from '@/platform/views/svg';
import { type Seat, teamIndexOf } from '../../seats';
import { GOLD, GREEN, RED, useArcadeCopy, useStill } from '../../ui';
import type { LudoState } from '../rules';
import { SEAT_TINTS } from './colors';
import { Ground } from './Ground';
import { UNITS, YARDS } from './geometry';
import { type Chip, chipsOf, markersOf, stepToward, touchAround } from './scene';

/**
 * Both the pause between two steps and the length of a glide, so one glide ends as the next begins
 * and the walk looks unbroken.
 */
const STEP_MS = 110;
/** The side of a piece's drawing, in units. */
const BOX = 1.5;

/** The progress that is drawn: it follows the match square by square, the first of them at once. */
function useWalk(tokens: LudoState['tokens']) {
  // Compared as text, because a new state can carry equal tokens in new arrays, and those must not
  // start a walk.
  const goal = JSON.stringify(tokens);
  const [walk, setWalk] = useState({ goal, shown: tokens });
  // Goes on from what is shown, so a goal that changes halfway redirects the walk instead of
  // restarting it.
  const step = () => setWalk({ goal, shown: stepToward(walk.shown, tokens) });
  // Runs during the render, which is how the first square comes without a pause. It stores the new
  // goal, so the condition is false on the next pass.
  if (walk.goal !== goal) step();
  // Ticks until the shown tokens equal the goal as text, then null ends the ticking.
  useTicking(step, JSON.stringify(walk.shown) === goal ? null : STEP_MS);
  return walk.shown;
}

interface GridProps {
  state: LudoState;
  width: number;
  /**
   * With null no piece can be moved, since no chip's seat equals it.
   */
  movingSeat: Seat | null;
  /** The pieces of that seat which may move. */
  legal: number[];
  /**
   * Takes the piece's number as in `legal`, counted from 0; just the spoken label adds 1.
   */
  move(piece: number): void;
}

export function Grid({ state, width, movingSeat, legal, move }: GridProps) {
  const { copy } = useArcadeCopy();
  const still = useStill();
  // Called even when `still` leaves its result unused, as hooks may not be conditional.
  const walking = useWalk(state.tokens);
  const unit = width / UNITS;
  const chips = chipsOf(state.activeSeats, still ? state.tokens : walking);
  const mayMove = ({ seat, piece }: Chip) => seat === movingSeat && legal.includes(piece);
  // Taken from the drawn chips, so the touch areas follow a piece that is still walking.
  const movable = chips.filter(mayMove);
  const markers = markersOf(state, movingSeat, legal);
  const markerColors = { home: GREEN, capture: RED, safe: GOLD, plain: SEAT_TINTS[movingSeat ?? 0] };

  const landings = {
    home: copy('It gets home', 'توصل البيت'),
    capture: copy('It captures', 'تاكل قطعة'),
    safe: copy('To a safe square', 'لمربع آمن'),
    plain: '',
  };
  const hintFor = (piece: number) => {
    // Hints are asked for movable pieces alone, so `movingSeat` is set here and the 0 only
    // satisfies the type.
    const steps = state.tokens[movingSeat ?? 0][piece];
    const gone =
      steps < 0 ? copy('In the yard', 'لسا ما نزلت') : copy('Steps: {steps}', 'الخطوات: {steps}', { steps });
    // A piece after 12 steps that would capture gives "Steps: 12. It captures". A plain landing
    // has an empty text, which the filter drops so that no stray full stop remains.
    return [gone, landings[markers.find((marker) => marker.piece === piece)?.landing ?? 'plain']]
      .filter(Boolean)
      .join('. ');
  };

  return (
    <View style={{ width, height: width }}>
      <Ground
        width={width}
        seats={state.activeSeats.join()}
        turnSeat={state.phase === 'finished' ? state.winnerSeat : state.turnSeat}
      />
      {state.teamMode &&
        YARDS.map(({ x, y }, seat) => (
          <Text
            key={seat}
            size={12}
            weight="bold"
            style={[
              styles.placed,
              { color: SEAT_TINTS[seat], left: (x ? 14 : 0.4) * unit, top: (y ? 13.9 : 0.2) * unit },
            ]}
          >
            {teamIndexOf(seat) === 0 ? copy('A', 'أ') : copy('B', 'ب')}
          </Text>
        ))}
      {chips.map((chip) => (
        <Piece
          key={`${chip.seat}-${chip.piece}`}
          {...chip}
          unit={unit}
          movable={mayMove(chip)}
          glide={still ? 0 : STEP_MS}
        />
      ))}
      {markers.length > 0 && (
        <View style={[styles.placed, styles.above]}>
          <Svg width={width} height={width} viewBox={`0 0 ${UNITS} ${UNITS}`}>
            {markers.map(({ piece, landing, x, y }) => (
              <G key={piece}>
                <Circle
                  cx={x}
                  cy={y}
                  r={landing === 'home' ? 0.3 : 0.42}
                  fill="none"
                  stroke={markerColors[landing]}
                  strokeWidth={0.11}
                  strokeDasharray="0.24 0.14"
                />
                <Circle cx={x} cy={y} r={0.1} fill={markerColors[landing]} />
              </G>
            ))}
          </Svg>
        </View>
      )}
      {movable.map((chip) => {
        // Enough as a key, because movable pieces belong to one seat.
        const { piece } = chip;
        // Inside this callback `width` and `height` are those of the touch area, in units, and
        // hide the board's width in pixels.
        const { left, top, width, height } = touchAround(chip, movable);
        const place = { left: left * unit, top: top * unit, width: width * unit, height: height * unit };
        return (
          <Tap
            key={piece}
            role="button"
            label={copy('Move piece {piece}', 'حرّك القطعة {piece}', { piece: piece + 1 })}
            hint={hintFor(piece)}
            onPress={() => move(piece)}
            style={[styles.touch, place]}
          />
        );
      })}
    </View>
  );
}

interface PieceProps extends Chip {
  unit: number;
  movable: boolean;
  glide: number;
}

/**
 * The chip is spread into single props so that `memo` compares `x` and `y` by value. Pieces that
 * stay put are then not drawn again at each step of another.
 */
const Piece = memo(function Piece({ seat, x, y, home, unit, movable, glide }: PieceProps) {
  const { token } = useZuiTheme();
  const color = SEAT_TINTS[seat];
  // Being home goes before being movable, so a piece at home stays small.
  const radius = home ? 0.24 : movable ? 0.4 : 0.35;
  // The drawing is centred on 0, hence the half box taken off in `to`. A movable piece's ring
  // reaches 0.4 + 0.17 + 0.04 = 0.61, within the 0.75 that `BOX` allows on each side; larger radii
  // need a larger `BOX`.
  const box = BOX * unit;
  return (
    <Glide
      to={{ x: x * unit - box / 2, y: y * unit - box / 2 }}
      duration={glide}
      style={[styles.placed, movable && styles.above]}
    >
      <Svg width={box} height={box} viewBox={`${-BOX / 2} ${-BOX / 2} ${BOX} ${BOX}`}>
        <Circle r={radius + 0.06} fill={token('bg')} />
        <Circle cy={0.06} r={radius + 0.04} fill="rgba(0,0,0,0.28)" />
        <Circle r={radius} fill={color} stroke="#FFFFFF" strokeWidth={0.06} />
        <Circle r={radius * 0.34} fill="#FFFFFF" />
        {movable && <Circle r={radius + 0.17} fill="none" stroke={token('fg')} strokeWidth={0.08} />}
      </Svg>
    </Glide>
  );
});

/**
 * Pieces, team letters and rings let touches through, and the touch areas lie above them with the
 * highest `zIndex`.
 */
const styles = StyleSheet.create({
  placed: { position: 'absolute', left: 0, top: 0, pointerEvents: 'none' },
  above: { zIndex: 1 },
  touch: { position: 'absolute', zIndex: 2, borderRadius: 99 },
});
