/*
 * Draws the nine by nine sudoku board and reports which cell the player picks, by tap or by arrow
 * key. The board, the selection and the passing wrong digit all come in as props; nothing is kept
 * here, and `onSelect` is the only way out. `Grid` works out one shade for each cell from the
 * selection and hands it down with plain values, and `Cell` turns these into colours, a digit, a
 * shaking wrong digit or small notes.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { clamp } from '@/core/clamp';
import { type TokenName, useZuiTheme } from '@/design/theme';
import { Keyframes } from '@/platform/motion/animated';
import { Tap } from '@/platform/touch/tap';
import { Box } from '@/platform/views/box';
import { RED, useArcadeCopy, useStill } from '../../ui';
import { STEPS } from '../directions';
import { ARROW_KEYS, ARROWS, Figure, useKeys } from '../host';
import { PEERS } from './puzzle';
import type { SudokuState } from './rules';

export const DIGITS = [1, 2, 3, 4, 5, 6, 7, 8, 9];
/**
 * The thickness of the outer border and of the lines between the three by three boxes. With cells
 * of 39 the first upright line runs from 115 to 117, over the last two units of the third column.
 */
const FRAME = 2;

/** Where the accent is red too, only the shake tells a wrong digit from a right one. */
const SHAKE = [0, -6, 6, -5, 4, -2, 0].map((x, i, { length }) => ({ at: i / (length - 1), x }));
const SHAKE_MS = 380;

/** A wrong digit, which shows for a moment and which the board never keeps. */
export interface Flash {
  cell: number;
  digit: number;
}

export interface GridProps {
  game: SudokuState;
  selected: number;
  flash: Flash | null;
  width: number;
  onSelect(cell: number): void;
}

type Shade = 'wrong' | 'selected' | 'related' | 'plain';

export const Grid = memo(function Grid({ game, selected, flash, width, onSelect }: GridProps) {
  const { token } = useZuiTheme();
  const { board, given, notes } = game;
  // Both borders come off before dividing, and whole cells keep the lines aligned: a width of 360
  // gives 356 / 9, so 39, and a grid 355 wide.
  const size = Math.floor((width - 2 * FRAME) / 9);
  useKeys(ARROW_KEYS, (key, change) => {
    if (change === 'up') return;
    const [across, down] = STEPS[ARROWS[key]];
    // Row and column are clamped apart, so an arrow stops at the edge instead of running into the
    // next row: right from cell 17 stays at 17, down from it goes to 26.
    const row = clamp(Math.floor(selected / 9) + down, 0, 8);
    onSelect(9 * row + clamp((selected % 9) + across, 0, 8));
  });
  // The order decides: a wrong digit covers the selection, and the selection covers the related
  // cells.
  const shadeOf = (cell: number): Shade => {
    if (cell === flash?.cell) return 'wrong';
    if (cell === selected) return 'selected';
    // Without the test for 0, selecting an empty cell would mark every other empty cell as the
    // same digit.
    const sameDigit = board[cell] !== 0 && board[cell] === board[selected];
    return sameDigit || PEERS[selected].includes(cell) ? 'related' : 'plain';
  };
  return (
    <View style={[styles.grid, { borderColor: token('fg') }]}>
      {DIGITS.map((_, row) => (
        <Box key={row} style={styles.row}>
          {DIGITS.map((_, column) => {
            const cell = 9 * row + column;
            return (
              <Cell
                key={cell}
                cell={cell}
                size={size}
                digit={board[cell]}
                wrong={cell === flash?.cell ? flash.digit : 0}
                given={given[cell]}
                notes={notes[cell]}
                shade={shadeOf(cell)}
                onSelect={onSelect}
              />
            );
          })}
        </Box>
      ))}
      {[3, 6].flatMap((line) =>
        [
          { left: line * size - FRAME, top: 0, bottom: 0, width: FRAME },
          { top: line * size - FRAME, left: 0, right: 0, height: FRAME },
        ].map((place, i) => (
          <Box key={`${line} ${i}`} style={[styles.boxLine, place, { backgroundColor: token('fg2') }]} />
        )),
      )}
    </View>
  );
});

/**
 * Apart from `onSelect` these are all plain values, so moving the selection redraws only cells
 * whose shade changes. An `onSelect` that is new on each render would redraw all 81.
 */
interface CellProps extends Pick<GridProps, 'onSelect'> {
  cell: number;
  size: number;
  /** 0 for none, as with `wrong`. */
  digit: number;
  /**
   * While it is above 0 it hides the digit and the notes. It also keys the animation, so another
   * wrong digit in the same cell shakes afresh.
   */
  wrong: number;
  given: boolean;
  /**
   * One bit for each digit, bit n for digit n: notes 2 and 5 are 4 + 32 = 36.
   */
  notes: number;
  shade: Shade;
}

/**
 * A wrong cell is missing here because its red is a fixed colour and no theme token.
 */
const FILLS: Record<Exclude<Shade, 'wrong'>, TokenName> = {
  selected: 'accent',
  related: 'border',
  plain: 'bg2',
};

const Cell = memo(function Cell({ cell, size, digit, wrong, given, notes, shade, onSelect }: CellProps) {
  const { token } = useZuiTheme();
  const { copy } = useArcadeCopy();
  const still = useStill();
  // Counted from 1 for the spoken label. The thin borders use them too: columns and rows 3, 6 and
  // 9 have none, as a box line or the frame runs there.
  const [row, column] = [Math.floor(cell / 9) + 1, (cell % 9) + 1];
  const label = digit
    ? copy('Row {row} column {column}, {digit}', 'صف {row} عمود {column}، {digit}', { row, column, digit })
    : copy('Row {row} column {column}', 'صف {row} عمود {column}', { row, column });
  // On the accent fill of the selected cell the usual inks give way to the one meant for it.
  const ink = (usual: TokenName) => token(shade === 'selected' ? 'on-accent' : usual);

  return (
    <Tap
      role="button"
      label={label}
      selected={shade === 'selected'}
      onPress={() => onSelect(cell)}
      style={[
        styles.cell,
        {
          width: size,
          height: size,
          backgroundColor: shade === 'wrong' ? RED : token(FILLS[shade]),
          borderColor: token('border'),
          borderRightWidth: column % 3 ? 1 : 0,
          borderBottomWidth: row % 3 ? 1 : 0,
        },
      ]}
    >
      {wrong > 0 && (
        <Keyframes key={wrong} running={!still} frames={SHAKE} duration={SHAKE_MS}>
          <Figure value={wrong} size={0.55 * size} weight="regular" color="#FFFFFF" />
        </Keyframes>
      )}
      {!wrong && digit > 0 && (
        <Figure
          value={digit}
          size={0.55 * size}
          weight={given ? 'bold' : 'regular'}
          color={ink(given ? 'fg' : 'accent-ink')}
        />
      )}
      {!wrong &&
        !digit &&
        DIGITS.filter((note) => notes & (1 << note)).map((note) => (
          <Figure
            key={note}
            value={note}
            size={0.22 * size}
            weight="semibold"
            color={ink('fg2')}
            style={[styles.note, notePlace(note, size)]}
          />
        ))}
    </Tap>
  );
});

/** Notes stand three by three in the cell's middle, each digit in its own place. */
function notePlace(note: number, size: number) {
  // For a cell of 39 a note's place is about 11.7 by 10.9. Note 5, in the middle, then stands
  // about 12.7 from the left and 13 from the top.
  const [width, height] = [(size - 4) / 3, 0.28 * size];
  const top = (size - FRAME - 3 * height) / 2 + Math.floor((note - 1) / 3) * height;
  return { width, left: 1 + ((note - 1) % 3) * width, top };
}

const styles = StyleSheet.create({
  grid: { alignSelf: 'center', borderWidth: FRAME },
  row: { flexDirection: 'row' },
  cell: { alignItems: 'center', justifyContent: 'center' },
  boxLine: { position: 'absolute', pointerEvents: 'none' },
  note: { position: 'absolute' },
});
