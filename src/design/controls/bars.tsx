import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Tap } from '@/platform/touch/tap';
import { useZuiTheme } from '../theme';
import { Icon, type IconName } from './Icon';

export interface BarButtonProps {
  icon: IconName;
  /** For screen readers; nothing of it shows. */
  label: string;
  /** What it began is under way. */
  busy?: boolean;
  onPress: () => void;
  compact?: boolean;
}

const FULL = 44;
const COMPACT = 34;

/** A round button of a bar; the compact one is smaller to the eye only. */
export function BarButton({ icon, label, busy, onPress, compact = false }: BarButtonProps) {
  const theme = useZuiTheme();
  const size = compact ? COMPACT : FULL;
  const margin = (FULL - size) / 2;
  return (
    <Tap
      role="button"
      label={label}
      busy={busy}
      disabled={busy}
      onPress={onPress}
      margin={margin}
      style={[
        styles.button,
        {
          width: size,
          height: size,
          borderRadius: size / 2,
          backgroundColor: theme.token('bg2'),
          borderColor: theme.token('border'),
        },
        busy && styles.busy,
      ]}
      pressedStyle={{ opacity: 0.7 }}
    >
      <Icon
        name={icon}
        size={compact ? 17 : 20}
        color={theme.token(icon === 'chevron-back' ? 'fg' : 'accent-ink')}
      />
    </Tap>
  );
}

export interface ShellBarProps {
  leading?: ReactNode;
  center?: ReactNode;
  trailing?: ReactNode;
}

/** A top bar whose middle stays in the middle, whatever its sides hold. */
export const ShellBar = ({ leading, center, trailing }: ShellBarProps) => (
  <View style={styles.bar}>
    <View style={styles.side}>{leading}</View>
    <View style={styles.center}>{center}</View>
    <View style={styles.side}>{trailing}</View>
  </View>
);

const styles = StyleSheet.create({
  busy: { opacity: 0.5 },
  button: { alignSelf: 'center', alignItems: 'center', justifyContent: 'center', borderWidth: 1 },
  bar: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 16, paddingVertical: 8 },
  side: { width: FULL },
  center: { flex: 1, alignItems: 'center' },
});
