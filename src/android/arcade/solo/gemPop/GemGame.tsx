/*
 * Turns taps, swipes and the hammer chip into calls of the gem rules and draws the resulting
 * board. Board, burst, selection and hint live in one play value that is replaced as a whole, so a
 * new turn drops an old selection or hint by leaving it out. A turn from swapGems or smash brings
 * a burst; after a short wait it is settled and cascade gives the next wave, until a play without
 * a burst comes back and touches count again.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useZuiTheme } from '@/design/theme';
import type { Point } from '@/platform/geometryTypes';
import { useArcadeCopy } from '../../ui';
import { type Direction, STEPS } from '../directions';
import {
  Chip,
  ChipRow,
  Closing,
  Shaking,
  type SoloGameProps,
  SwipeArea,
  usePart,
  useRefusals,
  useReports,
  useWait,
} from '../host';
import { GemView } from './GemView';
import {
  COLS,
  cascade,
  findMove,
  type GemBurst,
  type GemState,
  HAMMER_COST,
  settle,
  smash,
  startGems,
  swapGems,
} from './rules';

/** The chips above and below. */
const AROUND_BOARD = 112;
/** For the finger; on a still lower page the game scrolls. */
const SMALLEST_GEM = 28;

const WAVE_MS = 230;
const HINT_MS = 4500;

/** Every change of it takes the hint away. */
interface Play {
  state: GemState;
  /** The wave on show; the board takes no touches meanwhile. */
  burst?: GemBurst;
  /**
   * Cell 0 is a valid choice, so compare with undefined and not by truth.
   */
  selected?: number;
  hint?: readonly number[];
}

export function GemGame(host: SoloGameProps) {
  const { difficulty, width, height } = host;
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const [play, setPlay] = usePart<Play>('play', () => ({ state: startGems(difficulty) }));
  const [armed, setArmed] = useState(false);
  const { state, burst, selected, hint } = play;
  const { grid, score, level, target, moves, hammer, hammerReady, over } = state;
  // Running out of moves is the only end in the rules, so over is reported as a loss.
  useReports(host, { score, lost: over });
  const [refusals, refuse] = useRefusals();

  // The result of cascade is itself a play: with a burst it keeps the waves going, without one the
  // board is at rest.
  useWait(() => burst && setPlay(cascade(settle(state, burst), difficulty)), burst ? WAVE_MS : null, burst);
  useWait(() => setPlay({ ...play, hint: findMove(state) }), burst || over || hint ? null : HINT_MS, play);

  const fitted = Math.max(SMALLEST_GEM, (height - AROUND_BOARD) / state.rows);
  // Whole units keep the cells aligned. With 9 rows, a width of 360 and a height of 700, the width
  // decides: min(45, 65.3) gives 45. At a height of 340 the rows would get 25.3, so 28 is used.
  const size = Math.floor(Math.min(width / COLS, fitted));
  // A touch right on the edge, x = 360 at size 45, would give column 8, the first cell of the next
  // row; the limit keeps it in column 7.
  const cellAt = ({ x, y }: Point) => Math.floor(y / size) * COLS + Math.min(COLS - 1, Math.floor(x / size));
  /** A hint stays for as long as nothing changes. */
  const select = (cell?: number) => cell === selected || setPlay({ state, selected: cell });

  /** An arrow key moves the selected gem. */
  function swipe(direction: Direction, at?: Point) {
    const from = at ? cellAt(at) : selected;
    if (burst || armed || from === undefined) return;
    const [across, down] = STEPS[direction];
    // From column 7 a step right gives the first cell of the next row; swapGems refuses such pairs
    // itself.
    const turn = swapGems(state, from, from + across + down * COLS);
    if (turn) return setPlay(turn);
    if (!over) refuse();
    select();
  }

  function tap(at: Point) {
    if (burst || over) return;
    const cell = cellAt(at);
    setArmed(false);
    // The armed read here is still that of this render, so disarming above doesn't stop the blow.
    const turn = armed ? smash(state, cell) : selected !== undefined && swapGems(state, selected, cell);
    // Without a turn, a tap on another gem moves the selection there, and one on the selected gem
    // clears it.
    if (turn) setPlay(turn);
    else select(armed || cell === selected ? undefined : cell);
  }

  function toggleHammer() {
    select();
    setArmed(!armed);
  }

  const outlineOf = (cell: number) =>
    cell === selected ? token('fg') : hint?.includes(cell) ? token('bg2') : undefined;
  // In the order of their birth, so that a fall never moves one among its siblings.
  const cells = [...grid.keys()].sort((one, other) => grid[one].id - grid[other].id);
  const charge = `${hammer}/${HAMMER_COST}`;

  return (
    <View style={[styles.column, { width }]}>
      <ChipRow apart oneLine>
        <Chip label={copy('Level {level}', 'المستوى {level}', { level })} />
        <Chip label={copy('Goal {target}', 'الهدف {target}', { target })} />
        <Chip label={copy('Moves {moves}', 'الحركات {moves}', { moves })} />
      </ChipRow>
      <Shaking refusals={refusals}>
        <SwipeArea
          label={copy('Gem board, swipe to swap', 'لوحة الجواهر، اسحب للتبديل')}
          onSwipe={swipe}
          onTap={tap}
          style={[styles.board, { width: COLS * size, height: state.rows * size }]}
        >
          {cells.map((cell) => (
            <GemView
              key={grid[cell].id}
              gem={grid[cell]}
              cell={cell}
              size={size}
              bursting={!!burst?.cells.has(cell)}
              outline={outlineOf(cell)}
            />
          ))}
        </SwipeArea>
      </Shaking>
      {over ? (
        <Closing text={copy('Out of moves.', 'خلصت الحركات.')} />
      ) : (
        <ChipRow>
          <Chip
            label={
              hammerReady
                ? copy('Hammer', 'المطرقة')
                : copy('Hammer {charge}', 'المطرقة {charge}', { charge })
            }
            on={armed}
            disabled={!hammerReady || !!burst}
            onPress={toggleHammer}
          />
        </ChipRow>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { alignSelf: 'center', gap: 12 },
  board: { alignSelf: 'center', overflow: 'hidden' },
});
