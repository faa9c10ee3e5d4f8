/*
 * Puts the maze game on screen and connects it to fingers and clock. The state is held by useGame;
 * each frame passes its seconds to tickChomp while the game runs and is not over, and a swipe only
 * leaves a wish in that state for a later tick to carry out. Score, loss and cleared levels go
 * back to the host through hooks.
 */
import { StyleSheet, View } from 'react-native';
import { useFrames } from '@/core/time/whileShown';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { useArcadeCopy } from '../../ui';
import type { Direction } from '../directions';
import {
  Chip,
  ChipRow,
  Closing,
  fittedCell,
  type SoloGameProps,
  SwipeArea,
  useCleared,
  useGame,
  useReports,
  useRunning,
} from '../host';
import { Maze } from './Maze';
import { COLS, ROWS, startChomp, tickChomp } from './rules';

/** The chips and the line below. */
const AROUND_MAZE = 104;

export function ChompGame(host: SoloGameProps) {
  const { difficulty, width, height, startLevel } = host;
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const [state, play] = useGame(() => startChomp(difficulty, startLevel));
  const [running, setRunning] = useRunning();
  const { score, level, lives, over } = state;
  useReports(host, { score, lost: over });
  useCleared(level, host.onClear);
  // The tick works on the state handed to the updater, so a swipe that came in between is not
  // lost.
  useFrames((seconds) => play((held) => tickChomp(held, seconds, difficulty)), running && !over);

  // Sets only the queued direction; the rules turn the player when the way is open. A swipe also
  // starts a waiting game and ends a pause.
  function steer(queued: Direction) {
    play((held) => ({ ...held, queued }));
    setRunning(true);
  }

  const pause = () => setRunning(!running);

  // Whole maze in both directions: the tighter of width and height decides, after the chips and
  // the status line have had their share.
  const size = Math.min(width / COLS, fittedCell(height - AROUND_MAZE, ROWS));
  // Measured on the game's own clock, so a pause does not use up the fright.
  const frightened = state.frightUntil > state.time;

  // Fright comes first, so its line shows even during a pause.
  function status() {
    if (frightened) return copy('Chase them!', 'الحقهم!');
    return running ? copy('Tap to pause', 'اضغط للإيقاف') : copy('Swipe to start', 'اسحب عشان تبدأ');
  }

  return (
    <View style={[styles.column, { width }]}>
      <ChipRow apart oneLine>
        <Chip label={copy('Stage {level}', 'المرحلة {level}', { level })} />
        <Chip label={copy('Lives {lives}', 'المحاولات {lives}', { lives })} />
      </ChipRow>
      <SwipeArea
        label={copy('Maze, swipe to turn', 'المتاهة، اسحب للتوجيه')}
        onSwipe={steer}
        onTap={pause}
        style={[styles.maze, { width: COLS * size, height: ROWS * size, backgroundColor: token('bg2') }]}
      >
        <Maze state={state} size={size} />
      </SwipeArea>
      {over ? (
        <Closing size={14} text={copy('Caught.', 'مسكوك.')} />
      ) : (
        <SwipeArea onSwipe={steer} onTap={pause}>
          <Text
            aria-live="polite"
            size={14}
            weight="bold"
            tone={frightened ? 'accent' : 'quiet'}
            style={styles.status}
          >
            {status()}
          </Text>
        </SwipeArea>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { alignSelf: 'center', gap: 12 },
  maze: { alignSelf: 'center', borderRadius: 10, overflow: 'hidden' },
  status: { textAlign: 'center' },
});
