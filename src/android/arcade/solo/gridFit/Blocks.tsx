/*
 * Draws pieces and the grid from plain data, and keeps no game state. Grid tests for each cell
 * whether the current piece fits with its top left corner there, and hands the answer to Cell as a
 * boolean. Cell shows a dot and accepts a tap only where it fits, then reports its column and row
 * through onPlace.
 */
import { memo } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { BLOCK_COLORS } from '@/android/arcade/kit/colors';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Lively, useArcadeCopy, useMotion } from '../../ui';
import type { BlockPiece } from './pieces';
import { fits, SIZE } from './rules';

export interface PieceProps {
  piece: BlockPiece;
  /** From one block to the next. */
  step: number;
  /** Drawn as in the tray. */
  small?: boolean;
  /**
   * Applied last, so it can override the size as well as set a position.
   */
  style?: ViewStyle;
}

export function Piece({ piece, step, small, style }: PieceProps) {
  // The inset is taken from both sides of a block: a step of 40 leaves a side of 37 and gaps of 3,
  // the tray's step of 13 a side of 12 and gaps of 1.
  const [inset, borderRadius] = small ? [0.5, 3] : [1.5, 6];
  const side = step - 2 * inset;
  // Colours count from 1, because 0 means an empty cell in the grid, but the list counts from 0.
  const block = { width: side, height: side, borderRadius, backgroundColor: BLOCK_COLORS[piece.color - 1] };
  return (
    <View style={[styles.piece, { width: piece.width * step, height: piece.height * step }, style]}>
      {piece.cells.map(([x, y]) => (
        <View
          key={`${x}.${y}`}
          style={[styles.placed, block, { left: x * step + inset, top: y * step + inset }]}
        />
      ))}
    </View>
  );
}

export interface GridProps {
  grid: readonly number[];
  /** What a tap would place; nothing once the game is over. */
  piece: BlockPiece | undefined;
  step: number;
  onPlace(column: number, row: number): void;
}

/**
 * The parent renders at every step of a drag; with the same grid, piece, step and handler, memo
 * skips the 64 fit tests.
 */
export const Grid = memo(function Grid({ grid, piece, step, onPlace }: GridProps) {
  return grid.map((color, cell) => {
    // Cell 19 is column 3, row 2.
    const [column, row] = [cell % SIZE, Math.floor(cell / SIZE)];
    // Only the piece's filled cells are tested. For a piece with an empty corner, such as .#/##,
    // even a filled cell can be open.
    const open = !!piece && fits(grid, piece, column, row);
    return <Cell key={cell} {...{ column, row, color, open, step, onPlace }} />;
  });
});

/**
 * Besides the handler these are all plain numbers and booleans, so after a move only the cells
 * whose values changed are drawn again.
 */
interface CellProps extends Pick<GridProps, 'step' | 'onPlace'> {
  column: number;
  row: number;
  color: number;
  open: boolean;
}

/**
 * The coloured square exists only while color is above 0: filling the cell mounts it with pop, and
 * clearing the cell removes it with burst.
 */
const Cell = memo(function Cell({ column, row, color, open, step, onPlace }: CellProps) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const { pop, burst } = useMotion();
  return (
    <Tap
      role="button"
      label={copy('Row {row} column {column}', 'صف {row} عمود {column}', {
        row: row + 1,
        column: column + 1,
      })}
      disabled={!open}
      onPress={() => onPlace(column, row)}
      style={[styles.cell, { left: column * step, top: row * step, width: step, height: step }]}
    >
      <View style={[styles.square, { backgroundColor: token('border') }]} />
      {color > 0 && (
        <Lively
          entering={pop}
          exiting={burst}
          style={[styles.square, { backgroundColor: BLOCK_COLORS[color - 1] }]}
        />
      )}
      {open && <View style={[styles.dot, { backgroundColor: token('fg3') }]} />}
    </Tap>
  );
});

/**
 * Pieces take no touches, so the tray box or grid cell beneath them still gets the finger.
 */
const styles = StyleSheet.create({
  piece: { pointerEvents: 'none' },
  placed: { position: 'absolute' },
  cell: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
  square: { position: 'absolute', left: 1.5, top: 1.5, right: 1.5, bottom: 1.5, borderRadius: 6 },
  dot: { width: 5, height: 5, borderRadius: 2.5 },
});
