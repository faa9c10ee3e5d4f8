/*
 * Draws the row of game buttons and turns touches into moves. A finger layer reports all fingers
 * at once, and the horizontal position of each one picks a button. A newly covered button plays
 * its move at once, and some moves then repeat on a ticking beat until the finger leaves. Keys and
 * screen readers take the other way, through the press handler of each button.
 */
import { memo, useRef, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { useLatest } from '@/core/latest';
import { useTicking } from '@/core/time/whileShown';
import { Icon, type IconName } from '@/design/controls/Icon';
import type { Pair } from '@/design/sentence';
import { useZuiTheme } from '@/design/theme';
import type { Point } from '@/platform/geometryTypes';
import { Fingers } from '@/platform/touch/fingers';
import { Tap } from '@/platform/touch/tap';
import { useArcadeCopy, usePanel } from '../../ui';
import { fall, hardDrop, hold, rotate, type StackState, shift } from './rules';

/** In the order of the buttons. */
export const MOVES = {
  left: { label: ['Left', 'يسار'], icon: 'arrow-back', play: (game) => shift(game, -1) },
  rotate: { label: ['Rotate', 'دوّر'], icon: 'refresh', play: rotate },
  right: { label: ['Right', 'يمين'], icon: 'arrow-forward', play: (game) => shift(game, 1) },
  softDrop: { label: ['Soft drop', 'نزّل'], icon: 'arrow-down', play: (game) => fall(game, true) },
  hardDrop: { label: ['Hard drop', 'ارمِ'], icon: 'download', play: hardDrop },
  hold: { label: ['Hold', 'احفظ'], icon: 'swap-horizontal', play: hold },
} satisfies Record<string, { label: Pair; icon: IconName; play(game: StackState): StackState }>;

export type Move = keyof typeof MOVES;

/**
 * This order serves both the drawing and the finger positions, so the two cannot drift apart.
 */
const ORDER = Object.keys(MOVES) as Move[];
/** These go on while they are held: after the first beats, which tell a tap from a hold. */
const REPEATED: readonly Move[] = ['left', 'right', 'softDrop'];
export const isRepeated = (move: Move) => REPEATED.includes(move);
const BEAT = 60;
/**
 * Three beats pass in silence and the fourth plays, so with a beat of 60 the first repeat comes
 * about 240 after the press.
 */
const FIRST_BEATS = 3;

export interface ButtonsProps {
  disabled: boolean;
  onMove(move: Move): void;
}

/** The buttons act when a finger comes down. Keys and screen readers press the buttons beneath. */
export const Buttons = memo(function Buttons({ disabled, onMove }: ButtonsProps) {
  const { token } = useZuiTheme();
  const { pick } = useArcadeCopy();
  const panel = usePanel();
  // Starts at 1 so that a touch before the first layout does not divide by zero.
  const width = useRef(1);
  const [held, setHeld] = useState<readonly Move[]>([]);
  /** The same at once: fingers may report twice before the next drawing. */
  const down = useRef(held);
  // A ref, since counting beats should not draw the row again.
  const beats = useRef(0);

  const follow = useLatest((fingers: Point[]) => {
    // The row is cut into equal shares: at a width of 360, x = 130 gives 2.17 and so place 2, the
    // right button. Two fingers on one button count once, and a finger outside the row matches
    // none.
    const under = ORDER.filter((_, place) =>
      fingers.some(({ x }) => Math.floor((x / width.current) * ORDER.length) === place),
    );
    // A finger that slides onto a neighbour makes that button fresh too, so it plays without being
    // lifted.
    const fresh = under.filter((move) => !down.current.includes(move));
    // With nothing fresh, the covered buttons are a subset of the former ones, so an equal count
    // means that nothing changed.
    if (fresh.length === 0 && under.length === down.current.length) return;
    // A new repeating button starts the silent beats again for all that are held. Rotating or
    // holding a piece leaves a running repeat alone.
    if (fresh.some(isRepeated)) beats.current = 0;
    down.current = under;
    setHeld(under);
    for (const move of fresh) onMove(move);
  });
  // Disabling the row stops the repeats even if a finger is still noted as held.
  const repeated = disabled ? [] : held.filter(isRepeated);
  useTicking(
    () => {
      beats.current += 1;
      if (beats.current > FIRST_BEATS) for (const move of repeated) onMove(move);
    },
    repeated.length > 0 ? BEAT : null,
  );

  return (
    <View
      onLayout={({ nativeEvent }: LayoutChangeEvent) => {
        width.current = nativeEvent.layout.width;
      }}
      style={[styles.row, disabled && styles.dimmed]}
    >
      {ORDER.map((move) => (
        <Tap
          key={move}
          role="button"
          label={pick(MOVES[move].label)}
          disabled={disabled}
          onPress={() => onMove(move)}
          style={[panel, styles.button, held.includes(move) && styles.dimmed]}
        >
          <Icon name={MOVES[move].icon} size={22} color={token('fg')} />
        </Tap>
      ))}
      {!disabled && <Fingers onChange={follow} />}
    </View>
  );
});

/**
 * The buttons must share the width equally, because the finger positions are reckoned in equal
 * parts of the row.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 6 },
  button: { flex: 1, height: 52, borderRadius: 14, alignItems: 'center', justifyContent: 'center' },
  dimmed: { opacity: 0.45 },
});
