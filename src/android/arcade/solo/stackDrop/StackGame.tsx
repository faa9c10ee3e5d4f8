/*
 * Runs the falling-block game on screen: it sizes the well, keeps its state and draws it beside
 * the side column and above the buttons. Swipes, taps, keys and buttons all end in `onMove`, which
 * sets the game running and then applies the move. The timer ends in `advance` as well, so both
 * routes pass through `wellAfter`, which also remembers the rows of the last clear. Those rows go
 * to `Flashes`, keyed by `lines`, so that each clear mounts it anew.
 */
import { StyleSheet, View } from 'react-native';
import { useLatest } from '@/core/latest';
import { useArcadeCopy, usePanel } from '../../ui';
import type { Direction } from '../directions';
import {
  Chip,
  ChipRow,
  Closing,
  fittedCell,
  type SoloGameProps,
  SwipeArea,
  useGame,
  useKeys,
  useReports,
  useRunning,
  useWait,
} from '../host';
import { Buttons, isRepeated, MOVES, type Move } from './Buttons';
import { Flashes, Stack } from './pieces';
import { COLS, ROWS, type StackState, startStack } from './rules';
import { SideColumn } from './SideColumn';
import { afterWait, type Well, waitOf, wellAfter } from './well';

const SWIPES: Record<Direction, Move> = { left: 'left', right: 'right', down: 'hardDrop', up: 'hold' };
/** What fingers that know falling blocks from other computers press without looking. */
const KEYS: Record<string, Move> = {
  ArrowLeft: 'left',
  ArrowRight: 'right',
  ArrowUp: 'rotate',
  ArrowDown: 'softDrop',
  ' ': 'hardDrop',
  c: 'hold',
};
const KEY_NAMES = Object.keys(KEYS);

const LARGEST_CELL = 30;
const BESIDE_WELL = 90;
const BELOW_WELL = 112;

export function StackGame(host: SoloGameProps) {
  const { copy } = useArcadeCopy();
  const panel = usePanel();
  const fitted = fittedCell(host.height - BELOW_WELL, ROWS);
  // The tightest of three limits wins, rounded down. A host 360 wide gives (360 - 90) / 10 = 27,
  // so the well is then at most 270 by 540.
  const cell = Math.floor(Math.min((host.width - BESIDE_WELL) / COLS, LARGEST_CELL, fitted));
  const [{ game, cleared }, play] = useGame<Well>(() => ({ game: startStack(), cleared: [] }));
  // A step that does not apply must answer the very same state, because `wellAfter` compares by
  // identity.
  const advance = (step: (game: StackState) => StackState) => play((well) => wellAfter(well, step));
  const [running, setRunning] = useRunning();
  const { score, over, next, held, lines, level } = game;
  useReports(host, { score, lost: over });

  const { ms, since } = waitOf(game, host.difficulty);
  // Paused or over, the wait is null. Otherwise a changed `since` starts it from zero, even if
  // `ms` is the same.
  useWait(() => advance(afterWait), running && !over ? ms : null, since);

  const onMove = useLatest((move: Move) => {
    setRunning(true);
    advance(MOVES[move].play);
  });
  useKeys(KEY_NAMES, (key, change) => {
    const move = KEYS[key];
    // A key held down repeats only the moves that `isRepeated` admits; letting go does nothing.
    if (change === 'down' || (change === 'repeat' && isRepeated(move))) onMove(move);
  });

  return (
    <View style={styles.game}>
      <View style={styles.row}>
        <SwipeArea
          label={copy('Well: tap to rotate, swipe to move or drop', 'اللوحة: اضغط للتدوير واسحب للتحريك')}
          ownKeys
          onSwipe={(direction) => onMove(SWIPES[direction])}
          onTap={() => onMove('rotate')}
          style={[panel, styles.well, { width: COLS * cell, height: ROWS * cell }]}
        >
          <Stack game={game} />
          <Flashes key={lines} rows={cleared} />
        </SwipeArea>
        <SideColumn next={next} held={held} lines={lines} level={level} height={ROWS * cell} />
      </View>
      <Buttons disabled={over} onMove={onMove} />
      {over ? (
        <Closing text={copy('Stack reached the top.', 'وصلت القمة.')} />
      ) : (
        <ChipRow>
          <Chip
            label={running ? copy('Pause', 'وقّف') : copy('Start', 'ابدأ')}
            onPress={() => setRunning(!running)}
          />
        </ChipRow>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  game: { gap: 10 },
  row: { flexDirection: 'row', justifyContent: 'center', gap: 10 },
  well: { borderRadius: 10, overflow: 'hidden' },
});
