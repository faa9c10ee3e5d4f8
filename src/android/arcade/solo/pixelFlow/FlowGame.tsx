/*
 * Runs the game on screen: a timer moves the shooters on while one is on the track, and a tap
 * sends another after them. Both go through the pure functions of the rules, which take the state
 * held at that moment and return the next, so a tap between two beats is not lost. Board, rows and
 * chips are drawn from that one state. Only the double speed is kept beside it, since it changes
 * how far a beat moves the shooters and not the game itself.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { clamp } from '@/core/clamp';
import { useLatest } from '@/core/latest';
import { useTicking } from '@/core/time/whileShown';
import { counted } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { EveryTapCounts, TapSubject } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { Lively, useArcadeCopy, useMotion } from '../../ui';
import { Chip, ChipRow, Closing, type SoloGameProps, useGame, usePart, useReports, useStars } from '../host';
import { BEAT, FLOW_PALETTE, FlowBoard } from './FlowBoard';
import {
  DOCK,
  FULL_CHARGE,
  flowLevel,
  launch,
  MOST_RUNNING,
  READY,
  runFlow,
  runSpeed,
  type Shooter,
  startFlow,
} from './rules';

/**
 * At this side a cell is 18.4 wide, (240 - 56) / 10.
 */
const SMALLEST_BOARD = 240;
const LARGEST_BOARD = 340;
/** The chips, and the shooters in their two rows. */
const AROUND_BOARD = 254;

export function FlowGame(host: SoloGameProps) {
  const { difficulty, width, height, startLevel } = host;
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  // A height of 560 leaves a board of 306, if the width allows it. From a height of 594 on, the
  // limit of 340 holds.
  const side = clamp(height - AROUND_BOARD, SMALLEST_BOARD, Math.min(width, LARGEST_BOARD));
  const [state, play] = useGame(() => startFlow(difficulty, Math.random, startLevel));
  const [doubled, setDoubled] = usePart('doubled', () => false);
  const { level, score, queue, dock, running, charge, charged, cleared, over } = state;

  useReports(host, { score, lost: over });
  // The rules set this when they build the next level and carry it along through the states that
  // follow, so it stays the same object until another level is cleared.
  useStars(host, cleared);

  // Places for one beat: 15 a second on normal make 0.75, or 1.5 when doubled. Steps longer than
  // one place skip no shot, because the rules fire from every place passed on the way.
  const advance = (runSpeed(difficulty) * (doubled ? 2 : 1) * BEAT) / 1000;
  // With an empty track there is nothing to move, so the timer rests until the next launch.
  useTicking(
    () => play((held) => runFlow(held, advance, difficulty)),
    running.length > 0 && !over ? BEAT : null,
  );

  // Looks the id up in the state held when the tap arrives. If that shooter has already left or
  // the track is full, launch gives back the same state and nothing happens.
  const onLaunch = useLatest((id: number) => play((held) => launch(held, id)));
  // The same limits that launch checks, shown on the buttons beforehand.
  const disabled = over || running.length >= MOST_RUNNING;
  // The next one comes under the finger that has sent a shooter, and the second half of a double tap would send that, too.
  const button = (shooter: Shooter) => (
    <EveryTapCounts key={shooter.id} value={false}>
      <TapSubject value={`${shooter.id}`}>
        <ShooterButton {...shooter} disabled={disabled} onLaunch={onLaunch} />
      </TapSubject>
    </EveryTapCounts>
  );

  // The dock row has five places at all times: two waiting shooters are followed by three dashed
  // frames. The queue row shows just the four that can be launched, while its title counts the
  // whole queue.
  return (
    <View style={[styles.column, { width }]}>
      <ChipRow apart oneLine>
        <Chip
          label={copy('Level {level} · {title}', 'المستوى {level}', { level, title: flowLevel(level).title })}
        />
        <Chip
          on={charged}
          label={
            charged
              ? copy('Overcharged', 'مشحون')
              : copy('Charge {charge}/{full}', 'الشحن {charge}/{full}', { charge, full: FULL_CHARGE })
          }
        />
      </ChipRow>
      <FlowBoard state={state} side={side} />
      <RowTitle text={copy('Waiting', 'ينتظرون')} />
      <View style={styles.row}>
        {dock.map(button)}
        {Array.from({ length: DOCK - dock.length }, (_, place) => (
          <View
            key={`free${place}`}
            style={[styles.shooter, styles.free, { borderColor: token('border') }]}
          />
        ))}
      </View>
      <RowTitle text={copy('Queue · {count}', 'الطابور · {count}', { count: queue.length })} />
      <View style={styles.row}>{queue.slice(0, READY).map(button)}</View>
      {over ? (
        <Closing text={copy('Stuck: the dock is full.', 'علقت: امتلى الانتظار.')} />
      ) : (
        <ChipRow>
          <Chip on={doubled} label={copy('2× speed', 'سرعة ×٢')} onPress={() => setDoubled(!doubled)} />
        </ChipRow>
      )}
    </View>
  );
}

const RowTitle = ({ text }: { text: string }) => (
  <Text size={12} weight="bold" tone="quiet" style={styles.title}>
    {text}
  </Text>
);

interface ShooterButtonProps extends Shooter {
  disabled: boolean;
  onLaunch(id: number): void;
}

/**
 * The screen renders again on every beat. Spreading the shooter into plain props lets memo pass
 * over the buttons whose numbers have not changed.
 */
const ShooterButton = memo(function ShooterButton({
  id,
  color,
  ammo,
  disabled,
  onLaunch,
}: ShooterButtonProps) {
  // Arabic words one, two, a few and many shots differently, hence four forms beside the two in
  // English.
  const { copy } = useArcadeCopy();
  const { pop, slide } = useMotion();
  return (
    <Lively entering={pop} layout={slide}>
      <Tap
        role="button"
        label={copy(
          ammo === 1 ? 'Shooter, {ammo} shot' : 'Shooter, {ammo} shots',
          counted(ammo, 'قاذف، طلقة وحدة', 'قاذف، طلقتين', 'قاذف، {ammo} طلقات', 'قاذف، {ammo} طلقة'),
          { ammo },
        )}
        disabled={disabled}
        onPress={() => onLaunch(id)}
        style={[styles.shooter, { backgroundColor: FLOW_PALETTE[color] }, disabled && styles.dimmed]}
        pressedStyle={styles.dimmed}
      >
        <Text size={18} weight="bold" style={styles.ammo}>
          {ammo}
        </Text>
      </Tap>
    </Lively>
  );
});

/**
 * The fixed height of a row equals that of a button, so the layout holds still when the queue runs
 * empty.
 */
const styles = StyleSheet.create({
  column: { alignSelf: 'center', gap: 5 },
  title: { textAlign: 'center' },
  row: { flexDirection: 'row', justifyContent: 'center', gap: 4, height: 54 },
  shooter: { width: 54, height: 54, borderRadius: 16, alignItems: 'center', justifyContent: 'center' },
  free: { borderWidth: 2, borderStyle: 'dashed' },
  dimmed: { opacity: 0.6 },
  ammo: { color: '#FFFFFF' },
});
