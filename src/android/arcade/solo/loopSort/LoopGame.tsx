/*
 * Draws a belt of blocks above a row of shuttles and turns presses into moves. Each press runs a
 * step from the rules on the newest state that `useGame` holds, and the result flows down to
 * `Track` and the shuttle columns. The doubled speed is a part of its own that changes only how
 * the belt is drawn, while the steps get their seconds from `usePlayTime`.
 */
import { StyleSheet, View } from 'react-native';
import { useArcadeCopy } from '../../ui';
import {
  Chip,
  ChipRow,
  Closing,
  type SoloGameProps,
  useDoubleTap,
  useGame,
  usePart,
  usePlayTime,
  useReports,
  useStars,
} from '../host';
import { beltSpeed, loopLevel, startLoop, tapShuttle, valve } from './rules';
import { ShuttleColumn } from './ShuttleColumn';
import { Track } from './Track';

const GAP = 8;
const WIDEST_SHUTTLE = 64;

export function LoopGame(host: SoloGameProps) {
  const { difficulty, width } = host;
  const { copy } = useArcadeCopy();
  const [game, play] = useGame(() => startLoop(difficulty, Math.random, host.startLevel));
  const [double, setDouble] = usePart('double', () => false);
  const playTime = usePlayTime();
  const { level, belt, limit, shuttles, valves, score, over } = game;
  useReports(host, { score, lost: over });
  useStars(host, game.cleared);

  const isDoubleTap = useDoubleTap();
  // A shuttle 0 that has just come to hold 0,0,1 leaves the note "0 holds 0,0,1". A quick second
  // press that would throw builds the same note from `now` and is dropped. Once a throw has left
  // 0,0 the note differs, so the next press counts. `isDoubleTap` stands first in the `&&` so that
  // presses that throw nothing are noted too.
  const tap = (index: number) =>
    play((now) => {
      const next = tapShuttle(now, index, playTime() / 1000, difficulty);
      const isThrown = next.ejects > now.ejects;
      // A level that begins anew may have fewer shuttles.
      const load = (isThrown ? now : next).shuttles[index]?.blocks;
      // What a shuttle has just taken stays there; one run after the other may be thrown as quickly as one likes.
      return isDoubleTap(`${index} holds ${load}`) && isThrown ? now : next;
    });

  const { title, reverse } = loopLevel(level);
  const speed = beltSpeed(level, difficulty) * (double ? 2 : 1) * (reverse ? -1 : 1);
  // Five shuttles on a width of 320 get (320 − 8 × 4) / 5 = 57.6 each; three would get 101.3 and
  // are held at 64.
  const shuttleWidth = Math.min(WIDEST_SHUTTLE, (width - GAP * (shuttles.length - 1)) / shuttles.length);
  return (
    <View style={styles.game}>
      <ChipRow oneLine>
        <Chip label={copy('Level {level} · {title}', 'المستوى {level}', { level, title })} />
        <Chip
          label={copy('Belt {count}/{limit}', 'السير {count}/{limit}', { count: belt.length, limit })}
          on={belt.length > limit - 4}
        />
      </ChipRow>
      <Track belt={belt} width={width} speed={speed} running={!over} />
      <View style={styles.shuttles}>
        {shuttles.map((shuttle, index) => (
          <ShuttleColumn
            key={index}
            shuttle={shuttle}
            number={index + 1}
            capacity={game.capacity}
            width={shuttleWidth}
            disabled={over}
            onPress={() => tap(index)}
          />
        ))}
      </View>
      {over ? (
        <Closing text={copy('The belt overflowed.', 'طفح السير.')} />
      ) : (
        <ChipRow>
          <Chip label={copy('2× speed', 'سرعة ×٢')} on={double} onPress={() => setDouble(!double)} />
          <Chip
            label={copy('Valve {valves}', 'الصمام {valves}', { valves })}
            disabled={valves === 0}
            onPress={() => play((now) => valve(now, playTime() / 1000, difficulty))}
          />
        </ChipRow>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  game: { gap: 10 },
  shuttles: { flexDirection: 'row', justifyContent: 'center', gap: GAP },
});
