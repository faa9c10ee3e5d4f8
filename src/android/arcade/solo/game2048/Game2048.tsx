/*
 * Draws the 2048 board with its score chips and turns swipes and the undo button into moves. The
 * rules live in pure functions: each gesture hands `play` a function from the held state to the
 * next one. The grid is a flat list of 16 values, row by row, and a parallel list of ids tells
 * which tile is which. Those ids serve as React keys, so a tile that changes cell keeps its view
 * and can slide there.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useZuiTheme } from '@/design/theme';
import { Lively, Spoken, useArcadeCopy, useMotion } from '../../ui';
import { Chip, ChipRow, Closing, Figure, type SoloGameProps, SwipeArea, useGame, useReports } from '../host';
import { move2048, start2048, tileIds, undo2048 } from './rules';

const DARK = '#3A332A';
const LIGHT = '#FFFFFF';

/** Face and ink of 2, 4, 8 and so on; the last serves all that are larger. */
const FACES = [
  ['#EDE6DA', DARK],
  ['#EAD9B8', DARK],
  ['#F2B179', LIGHT],
  ['#F59563', LIGHT],
  ['#F67C5F', LIGHT],
  ['#E5484D', LIGHT],
  ['#EDCF72', DARK],
  ['#EDC850', DARK],
  ['#E9A100', DARK],
  ['#D18B00', LIGHT],
  ['#B8780A', LIGHT],
];

/** The chips below. */
const AROUND_BOARD = 56;
const SMALLEST_BOARD = 200;

const figureSize = (value: number) => (value < 100 ? 30 : value < 1000 ? 26 : 22);

/**
 * Cells lie size + 7 apart and are size - 1 wide, which leaves gaps of 8. With size 50, cell 6 is
 * in column 2 of row 1: left 114, top 57.
 */
const placeOf = (cell: number, size: number) => ({
  left: (cell % 4) * (size + 7),
  top: Math.floor(cell / 4) * (size + 7),
  width: size - 1,
  height: size - 1,
});

export function Game2048(host: SoloGameProps) {
  const { difficulty, height } = host;
  // The board is square, so the height limits its width too: 360 wide and 300 high gives 244. In
  // very low windows it stops shrinking at SMALLEST_BOARD, unless the host is narrower still.
  const width = Math.min(host.width, Math.max(SMALLEST_BOARD, height - AROUND_BOARD));
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const [state, play] = useGame(() => start2048(difficulty));
  const { grid, score, over, undosLeft } = state;
  useReports(host, { score, lost: over });

  // Four cells and their gaps take 4 * size + 20, the size of the inner view. A width of 340 gives
  // size 75 and 320 in all, leaving 10 on each side.
  const size = Math.floor((width - 40) / 4);
  const best = Math.max(...grid);
  const rows = [0, 4, 8, 12].map((first) => grid.slice(first, first + 4).join(' ')).join('. ');
  // In the order of their birth, so that a slide never moves one among its siblings.
  const tiles = tileIds(state)
    .flatMap((id, cell) => (id ? [{ id, cell }] : []))
    .sort((one, other) => one.id - other.id);

  // The empty slots come before the tiles so that the tiles are painted over them. `undo2048`
  // returns the very same state when nothing can be taken back, which is what disables the chip.
  return (
    <View style={[styles.column, { width }]}>
      <Spoken text={rows} />
      <SwipeArea
        label={copy('2048 board, swipe to move', 'لوحة ٢٠٤٨، اسحب للتحريك')}
        onSwipe={(direction) => play((held) => move2048(held, direction, difficulty))}
        style={[styles.board, { height: width, backgroundColor: token('border') }]}
      >
        <View style={{ width: 4 * size + 20, height: 4 * size + 20 }}>
          {grid.map((_, cell) => (
            <View key={cell} style={[styles.slot, placeOf(cell, size), { backgroundColor: token('bg2') }]} />
          ))}
          {tiles.map(({ id, cell }) => (
            <Tile key={id} cell={cell} value={grid[cell]} size={size} />
          ))}
        </View>
      </SwipeArea>
      <ChipRow apart oneLine>
        <Chip label={copy('Best tile {best}', 'أكبر مربع {best}', { best })} />
        <Chip
          label={copy('Undo ({undosLeft})', 'تراجع ({undosLeft})', { undosLeft })}
          disabled={undo2048(state) === state}
          onPress={() => play(undo2048)}
        />
      </ChipRow>
      {over && <Closing text={copy('No moves left', 'ما بقت حركة')} />}
    </View>
  );
}

const Tile = memo(function Tile({ cell, value, size }: { cell: number; value: number; size: number }) {
  const { pop, slide } = useMotion();
  // 2 takes the first face and 2048 the eleventh; 4096 would be the twelfth and is held at the
  // last. The value must be at least 2, which holds because empty cells have no id and get no
  // Tile.
  const [face, ink] = FACES[Math.min(FACES.length, Math.log2(value)) - 1];
  // The outer view lives as long as the tile's id and slides. The inner one is keyed by value, so
  // a merge mounts it anew and it pops.
  return (
    <Lively entering={pop} layout={slide} style={[styles.slot, placeOf(cell, size)]}>
      <Lively key={value} entering={pop} style={[styles.face, { backgroundColor: face }]}>
        <Figure
          value={value}
          size={Math.min(figureSize(value), (1.5 * size) / `${value}`.length)}
          color={ink}
        />
      </Lively>
    </Lively>
  );
});

const styles = StyleSheet.create({
  column: { alignSelf: 'center', gap: 12 },
  board: { borderRadius: 16, alignItems: 'center', justifyContent: 'center' },
  slot: { position: 'absolute', borderRadius: 10 },
  face: { flex: 1, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
});
