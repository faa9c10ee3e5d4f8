/*
 * Draws the well's contents, the flashes over cleared rows and the small waiting pieces. The
 * well's view box is measured in cells, so positions from the rules serve directly as coordinates
 * and the drawing scales with its container. Settled cells sit behind `memo`, because shifting,
 * turning or falling keeps the same board array and only the moving piece and its ghost have to be
 * drawn again.
 */
import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { useZuiTheme } from '@/design/theme';
import { Keyframes } from '@/platform/motion/animated';
import { G, Rect, Svg } from '@/platform/views/svg';
import { useStill } from '../../ui';
import { COLS, cellsOf, ghostY, ROWS, type StackKind, type StackPiece, type StackState } from './rules';

const COLORS = ['#22A6B3', '#E9A100', '#8A5CFF', '#2F9E6B', '#E5484D', '#3B82F6', '#E9730C'];

const colorOf = (kind: StackKind) => COLORS[kind - 1];

const square = (key: number, x: number, y: number, fill: string) => (
  <Rect key={key} x={x + 0.04} y={y + 0.04} width={0.92} height={0.92} rx={0.18} fill={fill} />
);

/**
 * Cells still above the top have a negative y and are left out.
 */
const squaresOf = (piece: StackPiece, fill: string) =>
  cellsOf(piece).map(([x, y], i) => y >= 0 && square(i, x, y, fill));

const Settled = memo(function Settled({ board }: Pick<StackState, 'board'>) {
  // The index gives the place: cell 37 is column 7 of row 3.
  return board.map(
    (kind, cell) => kind > 0 && square(cell, cell % COLS, Math.floor(cell / COLS), colorOf(kind)),
  );
});

/** What lies in the well, the falling piece, and its ghost where it would land. */
export function Stack({ game }: { game: StackState }) {
  const { token } = useZuiTheme();
  const { board, piece, over } = game;
  return (
    <Svg width="100%" height="100%" viewBox={`0 0 ${COLS} ${ROWS}`} style={{ pointerEvents: 'none' }}>
      <Settled board={board} />
      {!over && <G opacity={0.35}>{squaresOf({ ...piece, y: ghostY(game) }, token('fg3'))}</G>}
      {squaresOf(piece, colorOf(piece.kind))}
    </Svg>
  );
}

const FADE = [
  { at: 0, opacity: 0.85 },
  { at: 1, opacity: 0 },
];

/** Lights up once where rows have just gone. */
export function Flashes({ rows }: { rows: readonly number[] }) {
  const { token } = useZuiTheme();
  if (useStill()) return null;
  return rows.map((row) => (
    <Keyframes
      key={row}
      running
      frames={FADE}
      duration={320}
      style={[styles.flash, { top: `${(100 * row) / ROWS}%`, backgroundColor: token('accent') }]}
    />
  ));
}

/** A piece that is waiting, in small. */
export const Mini = memo(function Mini({ kind }: { kind: StackKind | null }) {
  // Both directions use 10 units a cell (40 / 4 and 24 / 2.4), so squares stay square. With
  // nothing held the empty drawing keeps its size, and what stands below does not jump.
  return (
    <Svg width={40} height={24} viewBox="0 0 4 2.4">
      {kind !== null &&
        cellsOf({ kind, x: 0, y: 0, turn: 0 }).map(([x, y], i) => (
          <Rect key={i} x={x + 0.05} y={y + 0.05} width={0.9} height={0.9} rx={0.15} fill={colorOf(kind)} />
        ))}
    </Svg>
  );
});

const styles = StyleSheet.create({
  flash: { position: 'absolute', left: 0, right: 0, height: `${100 / ROWS}%`, opacity: 0 },
});
