/*
 * Shows one block-placing game and turns taps and drags into moves on a rules state. That state
 * changes only through play, with the pure functions place and reroll, while the chosen slot and
 * the floating piece are view state beside it. A tap on a cell runs through putActive; a drag runs
 * through locate, first to setDragged and at the end to put. Both ways meet in place, which
 * returns the same state for a refused move, so the handlers need not test a move first.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useLatest } from '@/core/latest';
import { useZuiTheme } from '@/design/theme';
import type { Point } from '@/platform/geometryTypes';
import { useArcadeCopy } from '../../ui';
import {
  Chip,
  ChipRow,
  Closing,
  Draggable,
  type SoloGameProps,
  useCleared,
  useDoubleTap,
  useGame,
  usePart,
  useReports,
} from '../host';
import { Grid, Piece } from './Blocks';
import {
  activeSlot,
  type DragPlace,
  dragPlace,
  fits,
  place,
  reroll,
  SIZE,
  stageTarget,
  startBlocks,
} from './rules';

/** The chips and the tray. */
const AROUND_GRID = 204;
/** For a finger; on a still lower page the game scrolls. */
const SMALLEST_STEP = 30;

export function BlockGame(host: SoloGameProps) {
  const { difficulty, width, height, startLevel } = host;
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const [state, play] = useGame(() => startBlocks(difficulty, Math.random, startLevel));
  // May still name a slot whose piece is already placed; activeSlot then picks the first piece
  // left, so with slot 0 used up a stored 0 acts as 1.
  const [chosen, setChosen] = usePart('chosen', () => 0);
  /** Where the active piece floats, from the grid's corner. */
  const [dragged, setDragged] = useState<DragPlace | null>(null);
  // Gives the grid's corner in the window, to which finger positions are related. It needs
  // collapsable={false} below: Android may otherwise flatten the view away and leave nothing to
  // measure.
  const board = useRef<View>(null);
  const { grid, tray, score, level, stageLines, combo, rerolls, over } = state;
  useReports(host, { score, lost: over });
  useCleared(level, host.onClear);

  // With width 360 and height 700, min(360, max(240, 496)) is 360 and the step 45. At height 400
  // the remaining 196 is raised to 240, so the step is 30. The width still caps it: 200 gives 25.
  // Rounding down keeps eight whole steps within the width.
  const step = Math.floor(Math.min(width, Math.max(SIZE * SMALLEST_STEP, height - AROUND_GRID)) / SIZE);
  // A slot is found on every render, since place draws a new tray as soon as the last piece is
  // used.
  const active = activeSlot(tray, chosen);
  // Reads from 0/4 to 3/4 at level 1, not 4/4: reaching the target sets stageLines back to 0 in
  // the same move.
  const lines = `${stageLines}/${stageTarget(level)}`;

  // The move is worked out from the state that play hands over, not from this render's, as a
  // measurement may answer after the state has changed.
  const put = (slot: number, column: number, row: number) =>
    play((held) => place(held, slot, column, row, difficulty));
  const isDoubleTap = useDoubleTap();
  // Grid and its cells are memoised, so a handler that changed on each render would redraw all 64
  // cells at every step of a drag. Once a piece is placed, active moves to another slot, and a
  // repeated tap on the cell could place that one too.
  const putActive = useLatest((column: number, row: number) => {
    if (!isDoubleTap(`${column} ${row}`)) put(active, column, row);
  });

  /** The page may have been scrolled, so the grid is measured at every step. */
  const locate = (slot: number, finger: Point, then: (at: DragPlace) => void) =>
    board.current?.measureInWindow((x, y) =>
      then(dragPlace(tray[slot], { x: finger.x - x, y: finger.y - y }, { x: 0, y: 0 }, step)),
    );

  // Choosing the slot makes its piece the active one, which is what the board draws under the
  // finger. The slot is also passed on directly, because active still has this render's value
  // here.
  function drag(slot: number, finger: Point) {
    setChosen(slot);
    locate(slot, finger, setDragged);
  }

  // Measures afresh instead of using the last dragged place, which may be a step behind. The
  // result can lie off the grid, such as column -1; place refuses it, and clearing dragged shows
  // the piece in its tray box again.
  const drop = (slot: number, finger: Point) =>
    locate(slot, finger, ({ column, row }) => {
      setDragged(null);
      put(slot, column, row);
    });

  // While dragging, the piece is drawn twice: faintly on the cells where it would land, if it fits
  // there, and in full at the unrounded position that follows the finger.
  return (
    <View style={[styles.column, { width }]}>
      <ChipRow apart oneLine>
        <Chip label={copy('Stage {level}', 'المرحلة {level}', { level })} />
        <Chip label={copy('Lines {lines}', 'الخطوط {lines}', { lines })} />
        {combo > 1 && <Chip on label={`×${combo}`} />}
      </ChipRow>
      <View
        ref={board}
        collapsable={false}
        style={[styles.board, { width: SIZE * step, height: SIZE * step }]}
      >
        <Grid grid={grid} piece={over ? undefined : tray[active]} step={step} onPlace={putActive} />
        {dragged && fits(grid, tray[active], dragged.column, dragged.row) && (
          <Piece
            piece={tray[active]}
            step={step}
            style={{
              position: 'absolute',
              left: dragged.column * step,
              top: dragged.row * step,
              opacity: 0.55,
            }}
          />
        )}
        {dragged && (
          <Piece
            piece={tray[active]}
            step={step}
            style={{
              position: 'absolute',
              transform: [{ translateX: dragged.left }, { translateY: dragged.top }],
            }}
          />
        )}
      </View>
      <View style={styles.tray}>
        {tray.map((piece, slot) => (
          <Draggable
            key={slot}
            label={copy('Piece {slot}, {width} by {height}', 'القطعة {slot}', {
              slot: slot + 1,
              width: piece.width,
              height: piece.height,
            })}
            state={{ selected: slot === active }}
            disabled={piece.placed || over}
            onTap={() => setChosen(slot)}
            onDrag={(finger) => drag(slot, finger)}
            onDrop={(finger) => drop(slot, finger)}
            // After the measurements that are still under way.
            onCancel={() => board.current?.measureInWindow(() => setDragged(null))}
            style={[
              styles.box,
              { backgroundColor: token('bg2'), borderColor: token('border') },
              slot === active && { borderWidth: 2.5, borderColor: token('accent-ink') },
            ]}
          >
            {!piece.placed && !(dragged && slot === active) && <Piece small piece={piece} step={13} />}
          </Draggable>
        ))}
      </View>
      {over ? (
        <Closing text={copy('No space left.', 'ما بقى مكان.')} />
      ) : (
        <ChipRow>
          <Chip
            label={copy('New pieces ({rerolls})', 'قطع جديدة ({rerolls})', { rerolls })}
            disabled={rerolls === 0}
            onPress={() => play((held) => reroll(held, difficulty))}
          />
        </ChipRow>
      )}
    </View>
  );
}

/**
 * The board comes before the tray and would be painted below it; its zIndex keeps a floating piece
 * visible while it is still over the tray.
 */
const styles = StyleSheet.create({
  column: { alignSelf: 'center', gap: 12 },
  board: { alignSelf: 'center', zIndex: 1 },
  tray: { flexDirection: 'row', gap: 8 },
  box: {
    flex: 1,
    height: 88,
    borderRadius: 14,
    borderWidth: 1,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
