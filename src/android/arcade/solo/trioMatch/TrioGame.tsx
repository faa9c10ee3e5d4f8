/*
 * Runs the token game on the screen: it sizes the board, ticks the clock, and draws the goals, the
 * pile with its dock, and the four tools. Picks, tools and ticks all reach the game as functions
 * from state to state that are handed to play. When the game is over the ticking gets no interval
 * any more, and a closing text takes the place of the tools.
 */
import { StyleSheet, View } from 'react-native';
import { useLatest } from '@/core/latest';
import { clock } from '@/core/time/clock';
import { useTicking } from '@/core/time/whileShown';
import { Text } from '@/design/Text';
import { useArcadeCopy } from '../../ui';
import {
  Chip,
  ChipRow,
  Closing,
  type SoloGameProps,
  useDoubleTap,
  useGame,
  useReports,
  useStars,
} from '../host';
import { Pile } from './Pile';
import { boardHeight } from './places';
import {
  freezeTrio,
  levelOf,
  magnetTrio,
  pickToken,
  secondTrio,
  shuffleTrio,
  startTrio,
  type TrioState,
  undoTrio,
} from './rules';
import { Token } from './Token';

const URGENT_SECONDS = 10;

export function TrioGame(host: SoloGameProps) {
  const { difficulty, width } = host;
  const { copy } = useArcadeCopy();
  const height = boardHeight(width, host.height);
  // The rules get the shape of the board as a ratio, not its size on the screen.
  const aspect = height / width;
  const [game, play] = useGame(() => startTrio(difficulty, Math.random, host.startLevel));
  const { level, pile, dock, score, timeLeft, over, undos, shuffles, magnets, freezes } = game;
  useReports(host, { score, lost: over });
  useStars(host, game.cleared);
  useTicking(() => play(secondTrio), over ? null : 1000);

  const isDoubleTap = useDoubleTap();
  // The pick is applied to the state that play passes in, not to the one last drawn.
  const onPick = useLatest((id: number) => play((now) => pickToken(now, id, aspect, difficulty)));
  // Whether a tool is usable is judged by the game as drawn. Undo finds out by a trial run:
  // undoTrio answers the same object when there is nothing to undo, so it must stay free of side
  // effects. The other tools go by the number they have left.
  const tool = (label: string, usable: boolean, apply: (game: TrioState) => TrioState) => (
    <Chip label={label} disabled={!usable} onPress={() => play(apply)} />
  );

  // Both are on one time scale: with fever at 15, it is on at a time of 14 and off at 15.
  const fever = game.time < game.fever;
  const time = clock(timeLeft);
  // The flag over does not say why the game ended, so the closing text goes by the clock: time
  // left means that the dock is full.
  return (
    <View style={styles.game}>
      <ChipRow oneLine apart>
        <Chip
          label={copy('Level {level} · {title}', 'المستوى {level}', { level, title: levelOf(level).title })}
        />
        <Chip
          label={fever ? copy('Fever ×2 · {time}', 'حماس ×٢ · {time}', { time }) : time}
          on={fever || timeLeft < URGENT_SECONDS}
        />
      </ChipRow>
      <Goals level={level} goals={game.goals} />
      <Pile pile={pile} dock={dock} over={over} width={width} height={height} onPick={onPick} />
      {over ? (
        <Closing
          text={timeLeft > 0 ? copy('The dock is full.', 'امتلت الخانات.') : copy("Time's up.", 'خلص الوقت.')}
        />
      ) : (
        <ChipRow gap={6} oneLine>
          {tool(copy('Undo {undos}', 'تراجع {undos}', { undos }), undoTrio(game) !== game, undoTrio)}
          {tool(copy('Shuffle {shuffles}', 'خلط {shuffles}', { shuffles }), shuffles > 0, (now) =>
            isDoubleTap('shuffle') ? now : shuffleTrio(now),
          )}
          {tool(copy('Magnet {magnets}', 'مغناطيس {magnets}', { magnets }), magnets > 0, (now) =>
            magnetTrio(now, aspect, difficulty),
          )}
          {tool(copy('Freeze {freezes}', 'تجميد {freezes}', { freezes }), freezes > 0, freezeTrio)}
        </ChipRow>
      )}
    </View>
  );
}

/**
 * The kinds and their order come from the level, the numbers still to go from the game, so a goal
 * that is reached keeps its place. Its 0 dims the token and, being falsy, gives way to the tick.
 */
const Goals = ({ level, goals }: Pick<TrioState, 'level' | 'goals'>) => (
  <View style={styles.goals}>
    {levelOf(level).goals.map(([kind]) => (
      <View key={kind} style={styles.goal}>
        <Token kind={kind} size={30} dim={goals[kind] === 0} />
        <Text size={11} weight="bold" tone="fg" style={styles.left}>
          {goals[kind] || '✓'}
        </Text>
      </View>
    ))}
  </View>
);

const styles = StyleSheet.create({
  game: { gap: 10 },
  goals: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 10 },
  goal: { alignItems: 'center' },
  left: { lineHeight: 16 },
});
