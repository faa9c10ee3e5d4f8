/*
 * Draws the board of the grid games from the cells that gridOf derives from the match state. One
 * flag, drops, switches between discs in a frame and marks on squares, and with it the colours'
 * names, the shapes and the wording. Each cell is a button that hands its ready-made move to play,
 * so no rule of the game is decided here. The occupied cells are also passed on as sentences for
 * those who listen instead of look.
 */
import { StyleSheet, View } from 'react-native';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Circle, Path, Svg } from '@/platform/views/svg';
import type { Seat } from '../seats';
import type { ArcadeRoom, BoardProps } from '../table/room';
import { Heard, Lively, seatColor, type Things, useArcadeCopy, useMotion } from '../ui';
import { type GridCell, type GridState, gridOf } from './grid';

interface GridBoardProps extends Pick<BoardProps, 'width' | 'enabled'> {
  table: Pick<ArcadeRoom<GridState>, 'state'>;
  play(move: GridCell['move']): void;
}

/** Connect Four and every kind of tic-tac-toe. */
export function GridBoard({ table, width, enabled, play }: GridBoardProps) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  // In Connect Four open and move belong to the column, so a tap on any cell of an unfilled column
  // drops a disc there: cell 16 is in column 16 % 7 = 2, shown as number 3.
  const { drops, columns, cells } = gridOf(table.state);
  // Rounded down so that a row of cells fits exactly and does not wrap early: a width of 375 over
  // 7 columns gives cells of 53 and a grid of 371.
  const size = Math.floor(width / columns);
  const inset = drops ? 3 : 4;
  const owners = drops ? [copy('Red', 'أحمر'), copy('Yellow', 'أصفر')] : ['X', 'O'];
  const face = { borderRadius: drops ? size / 2 : 14, backgroundColor: token('bg3') };
  const plain = { borderWidth: 1, borderColor: token('border') };
  const winning = { borderWidth: 3, borderColor: token('fg') };
  const placeOf = ({ number }: GridCell) =>
    drops
      ? copy('Column {number}', 'العمود {number}', { number })
      : copy('Square {number}', 'المربع {number}', { number });
  const placed: Things = {};
  for (const [index, cell] of cells.entries()) {
    // The owner is part of the key, so a square that is vacated and then taken by the other side
    // counts as a new thing.
    if (cell.seat !== null) placed[`${index} ${cell.seat}`] = `${owners[cell.seat]}: ${placeOf(cell)}`;
  }
  // Holds at most one key, in the same form as those of placed, and is empty when the match
  // carries no record of moves.
  const newest = drops
    ? cells.flatMap((cell, index) => (cell.newest ? `${index} ${cell.seat}` : []))
    : undefined;

  // The frame comes before the cells and so lies behind them. Disc and Mark are keyed by seat, so
  // a change of owner mounts a new one and its entrance plays again. An empty cell gets no hint,
  // as index -1 finds no owner.
  return (
    <View style={[styles.grid, drops && styles.framed, { width: size * columns }]}>
      <Heard things={placed} latest={newest} />
      {drops && <View style={styles.frame} />}
      {cells.map((cell, index) => (
        <Tap
          key={index}
          role="button"
          label={placeOf(cell)}
          hint={
            cell.vanishing
              ? copy('{owner}, the next to vanish', '{owner}، بيختفي', { owner: owners[cell.seat ?? 0] })
              : owners[cell.seat ?? -1]
          }
          disabled={!enabled || !cell.open}
          onPress={() => play(cell.move)}
          style={{ width: size, height: size, padding: inset }}
          pressedStyle={styles.pressed}
        >
          <View
            style={[styles.face, face, cell.winning ? winning : plain, cell.vanishing && styles.vanishing]}
          >
            {cell.seat !== null &&
              (drops ? (
                <Disc key={cell.seat} seat={cell.seat} newest={cell.newest} />
              ) : (
                <Mark key={cell.seat} seat={cell.seat} size={0.6 * size} />
              ))}
          </View>
        </Tap>
      ))}
    </View>
  );
}

function Disc({ seat, newest }: { seat: Seat; newest: boolean }) {
  return (
    <Lively entering={useMotion().deal} style={[styles.disc, { backgroundColor: seatColor(seat) }]}>
      <View style={styles.groove}>{newest && <View style={styles.newest} />}</View>
    </Lively>
  );
}

/**
 * Drawn on a field of 100 by 100 and scaled to size. The stroke of 15 adds 7.5 on either side, so
 * the circle reaches 38 + 7.5 = 45.5 from the centre and is not cut off at 50.
 */
function Mark({ seat, size }: { seat: Seat; size: number }) {
  const stroke = { stroke: seatColor(seat), strokeWidth: 15, fill: 'none' };
  return (
    <Lively entering={useMotion().pop}>
      <Svg width={size} height={size} viewBox="0 0 100 100">
        {seat === 0 ? (
          <Path d="M12 12L88 88M88 12L12 88" strokeLinecap="round" {...stroke} />
        ) : (
          <Circle cx={50} cy={50} r={38} {...stroke} />
        )}
      </Svg>
    </Lively>
  );
}

const centered = { alignItems: 'center', justifyContent: 'center' } as const;
/**
 * A radius beyond half the side gives a full circle, so it need not follow the size of the disc.
 */
const ROUND = 99;

/**
 * The face ignores touches, which leaves them to the button around it.
 */
const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', alignSelf: 'center' },
  // The upright frame that the discs fall through. It reaches into the page's margin, so the cells keep their size.
  frame: {
    position: 'absolute',
    top: -6,
    left: -6,
    right: -6,
    bottom: -10,
    borderRadius: 24,
    borderBottomWidth: 4,
    borderColor: '#1E3F94',
    backgroundColor: '#2B59C9',
  },
  framed: { marginTop: 2, marginBottom: 8 },
  face: { ...centered, flex: 1, pointerEvents: 'none' },
  pressed: { opacity: 0.6 },
  vanishing: { opacity: 0.4 },
  disc: { ...centered, width: '100%', height: '100%', borderRadius: ROUND },
  groove: {
    ...centered,
    width: '66%',
    height: '66%',
    borderRadius: ROUND,
    borderWidth: 2,
    borderColor: 'rgba(0,0,0,0.14)',
    backgroundColor: 'rgba(255,255,255,0.12)',
  },
  newest: { width: 8, height: 8, borderRadius: ROUND, backgroundColor: '#FFFFFF' },
});
