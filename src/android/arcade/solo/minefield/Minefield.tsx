/*
 * Runs one minefield game on the screen: it fits the field to the window, turns touches into moves
 * from the rules, and shows the chips, the clock and the closing line. Each move goes through
 * `play`, which hands over the current state and takes the next. Score and outcome go to the host
 * through `useReports`.
 */
import { StyleSheet, View } from 'react-native';
import { useLatest } from '@/core/latest';
import { clock } from '@/core/time/clock';
import { useArcadeCopy } from '../../ui';
import {
  Chip,
  ChipRow,
  Closing,
  Shaking,
  type SoloGameProps,
  useDoubleTap,
  useGame,
  usePart,
  useRefusals,
  useReports,
  useSeconds,
} from '../host';
import { Field } from './Field';
import { dig, flag, hint, mineColumns, startMines } from './rules';

/** The chips above and below. */
const AROUND_FIELD = 100;
/** Left free when the field is laid out. */
const SPARE = 45;
/** For a finger; in a still lower window the page scrolls. */
const SMALLEST_TILE = 24;

export function Minefield(host: SoloGameProps) {
  const { difficulty, width } = host;
  const { copy } = useArcadeCopy();
  const room = host.height - AROUND_FIELD;
  // Width sets the largest tile, and that sets how many rows are asked for. With 360 by 500 on
  // normal, `widest` is 40 and 355 / 40 gives 8 rows, which the rules raise to 13; the tile then
  // shrinks to 400 / 13, so 30.
  const widest = Math.floor(width / mineColumns(difficulty));
  const [game, play] = useGame(() => startMines(difficulty, Math.floor((room - SPARE) / widest)));
  const tile = Math.min(widest, Math.max(SMALLEST_TILE, Math.floor(room / game.rows)));
  const [flagging, setFlagging] = usePart('flagging', () => false);
  const { status, score, hints } = game;
  // Time runs from the first dig, which plants the mines, until the game ends.
  const seconds = useSeconds(status === 'playing' && game.planted);
  useReports(host, { score, won: status === 'won', lost: status === 'lost' });

  const [refusals, refuse] = useRefusals();
  const isDoubleTap = useDoubleTap();
  const onPress = useLatest((cell: number) =>
    play((now) => {
      // An open cell is dug even while flagging, so a number with all its flags still opens what
      // is around it.
      if (flagging && !now.cells[cell].open) return flag(now, cell);
      const next = dig(now, cell, difficulty, seconds);
      // A lost shield is the sign that the dig hit a mine and was saved.
      if (next.shields < now.shields) refuse();
      return next;
    }),
  );
  const onLongPress = useLatest((cell: number) => play((now) => flag(now, cell)));

  // Wrong flags count too, so this drops below zero when there are more flags than mines.
  const mines = game.count - game.cells.filter((cell) => cell.flag).length;
  return (
    <View style={styles.game}>
      <ChipRow oneLine>
        <Chip label={copy('Mines {mines}', 'الألغام {mines}', { mines })} />
        {game.shields > 0 && <Chip label={copy('Shield on', 'الدرع شغال')} />}
        <Chip label={clock(seconds)} />
      </ChipRow>
      <Shaking refusals={refusals}>
        <Field game={game} tile={tile} onPress={onPress} onLongPress={onLongPress} />
      </Shaking>
      {status === 'playing' && (
        <ChipRow>
          <Chip label={copy('Dig', 'احفر')} on={!flagging} onPress={() => setFlagging(false)} />
          <Chip label={copy('Flag', 'علّم')} on={flagging} onPress={() => setFlagging(true)} />
          <Chip
            label={copy('Hint ({hints})', 'تلميح ({hints})', { hints })}
            disabled={hints === 0}
            onPress={() => play((now) => (isDoubleTap('hint') ? now : hint(now)))}
          />
        </ChipRow>
      )}
      {status === 'won' && <Closing text={copy('Field cleared!', 'نظّفت الأرض!')} />}
      {status === 'lost' && <Closing text={copy('Boom. You hit a mine.', 'بووم. دست على لغم.')} />}
    </View>
  );
}

const styles = StyleSheet.create({ game: { gap: 10 } });
