import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '@/design/controls/Icon';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { Pair } from '../../catalogue';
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

export interface ButtonsProps {
  disabled: boolean;
  onMove(move: Move): void;
}

export const Buttons = memo(function Buttons({ disabled, onMove }: ButtonsProps) {
  const { token } = useZuiTheme();
  const { pick } = useArcadeCopy();
  const panel = usePanel();
  return (
    <View style={[styles.row, disabled && styles.dimmed]}>
      {Object.entries(MOVES).map(([move, { label, icon }]) => (
        <Tap
          key={move}
          role="button"
          label={pick(label)}
          disabled={disabled}
          onPress={() => onMove(move as Move)}
          style={[panel, styles.button]}
          pressedStyle={styles.dimmed}
        >
          <Icon name={icon} size={22} color={token('fg')} />
        </Tap>
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 6 },
  button: { flex: 1, height: 52, borderRadius: 14, alignItems: 'center', justifyContent: 'center' },
  dimmed: { opacity: 0.45 },
});
