import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';

export interface ChipProps {
  label: string;
  on?: boolean;
  disabled?: boolean;
  /** Without it the chip is only a label. */
  onPress?(): void;
}

export function Chip({ label, on = false, disabled = false, onPress }: ChipProps) {
  const { token } = useZuiTheme();
  const style = [
    styles.chip,
    { backgroundColor: token(on ? 'accent' : 'bg2'), borderColor: token(on ? 'accent' : 'border') },
    disabled && styles.disabled,
  ];
  const text = (
    <Text size={13} weight="bold" tone={on ? 'on-accent' : 'fg'} style={styles.label}>
      {label}
    </Text>
  );
  if (!onPress) return <View style={style}>{text}</View>;
  return (
    <Tap
      role="button"
      selected={on}
      disabled={disabled}
      onPress={onPress}
      style={style}
      pressedStyle={styles.pressed}
    >
      {text}
    </Tap>
  );
}

/** Chips side by side, in the middle. */
export const ChipRow = ({ children }: { children: ReactNode }) => <View style={styles.row}>{children}</View>;

const styles = StyleSheet.create({
  chip: { minHeight: 40, paddingHorizontal: 14, borderRadius: 20, borderWidth: 1, justifyContent: 'center' },
  label: { textAlign: 'center' },
  disabled: { opacity: 0.45 },
  pressed: { opacity: 0.7 },
  row: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', alignItems: 'center', gap: 8 },
});
