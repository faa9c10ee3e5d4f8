/*
 * Runs the snake on a board of 16 by 22 cells: swipes set the direction, taps pause and resume,
 * and a timer takes one step at a time. Steps and turns both work on the state held at that
 * moment, so a swipe between two steps counts for the next one. Whether the game is running is
 * kept outside that state, and pausing leaves the snake as it is.
 */
import { StyleSheet, View } from 'react-native';
import { useArcadeCopy, usePanel } from '../../ui';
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
  usePlayTime,
  useReports,
  useRunning,
  useWait,
  Verdict,
} from '../host';
import { Arena } from './Arena';
import { STAGES, stageTarget, startSnake, steer, stepMs, stepSnake } from './rules';

const COLUMNS = 16;
const ROWS = 22;
/** The chips and the line below. */
const AROUND_BOARD = 100;

export function SnakeGame(host: SoloGameProps) {
  const { copy, pick } = useArcadeCopy();
  const panel = usePanel();
  // The tighter of width and height decides, which keeps cells square. A width of 320 allows 20 at
  // most.
  const cell = Math.min(host.width / COLUMNS, fittedCell(host.height - AROUND_BOARD, ROWS));
  const [game, play] = useGame(() => startSnake(COLUMNS, ROWS, 0, Math.random, host.startLevel));
  const [running, setRunning] = useRunning();
  const playTime = usePlayTime(running);
  const { level, eaten, score, shield, combo, over } = game;

  useReports(host, { score, lost: over });
  useCleared(level, host.onClear);
  // The wait is worked out from the current state, so the pace can change from step to step. Null
  // while paused or after a crash means that no step follows.
  useWait(
    () => play((now) => stepSnake(now, playTime())),
    running && !over ? stepMs(game, host.difficulty) : null,
    game,
  );

  // The swipe that starts or resumes the game also steers, so the first step already goes the way
  // the player asked.
  function swipe(direction: Direction) {
    setRunning(true);
    play((now) => steer(now, direction));
  }

  // A toggle, so a tap before the first swipe starts the snake in its present direction.
  const pause = () => setRunning((was) => !was);

  // Levels count from 1 and the list from 0. Past the last stage the names begin again.
  const stage = pick(STAGES[(level - 1) % STAGES.length]);
  const invitation = running
    ? copy('Tap to pause', 'اضغط للإيقاف')
    : copy('Swipe to start', 'اسحب عشان تبدأ');
  // The line below the board takes the same swipes and taps until the crash, when the closing text
  // replaces it.
  return (
    <View style={styles.game}>
      {/* In one line, or the board would jump when a chip comes. */}
      <ChipRow gap={5} oneLine>
        <Chip label={copy('Stage {level} · {stage}', 'المرحلة {level} · {stage}', { level, stage })} />
        <Chip label={`${eaten}/${stageTarget(level)}`} />
        {shield && <Chip label={copy('Shield on', 'الدرع شغال')} />}
        {combo > 1 && <Chip on label={`×${combo}`} />}
      </ChipRow>
      <SwipeArea
        label={copy('Snake board, swipe to steer', 'لوحة الثعبان، اسحب للتوجيه')}
        onSwipe={swipe}
        onTap={pause}
        style={[panel, styles.board, { width: COLUMNS * cell, height: ROWS * cell }]}
      >
        <Arena game={game} />
      </SwipeArea>
      {over ? (
        <Closing size={14} text={copy('Crashed.', 'صدمت.')} />
      ) : (
        <SwipeArea onSwipe={swipe} onTap={pause}>
          <Verdict size={14} text={invitation} />
        </SwipeArea>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  game: { gap: 10 },
  board: { alignSelf: 'center', borderRadius: 14, overflow: 'hidden' },
});
