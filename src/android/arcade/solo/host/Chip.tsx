import { memo, type ReactNode } from 'react';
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

export const Chip = memo(function Chip({ label, on = false, disabled = false, onPress }: ChipProps) {
  const { token } = useZuiTheme();
  const style = [
    styles.chip,
    { backgroundColor: token(on ? 'accent' : 'bg2'), borderColor: token(on ? 'accent' : 'border') },
    disabled && styles.disabled,
  ];
  const text = (
    <>
      <View style={styles.inset} />
      <Text numberOfLines={1} size={13} weight="bold" tone={on ? 'on-accent' : 'fg'} style={styles.label}>
        {label}
      </Text>
      <View style={styles.inset} />
    </>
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
});

export interface ChipRowProps {
  gap?: number;
  /** For chips over a board that come and go: a second line would move the board under the finger. */
  oneLine?: boolean;
  /** At the row's two ends. */
  apart?: boolean;
  children: ReactNode;
}

/** Chips side by side, in the middle. */
export const ChipRow = ({ gap = 8, oneLine, apart, children }: ChipRowProps) => (
  <View style={[styles.row, { gap }, !oneLine && styles.wrapping, apart && styles.apart]}>{children}</View>
);

const styles = StyleSheet.create({
  chip: {
    flexShrink: 1,
    flexDirection: 'row',
    minHeight: 40,
    paddingHorizontal: 2,
    borderRadius: 20,
    borderWidth: 1,
    alignItems: 'center',
    justifyContent: 'center',
  },
  // In a tight row a chip gives up its insets before it cuts its label.
  inset: { width: 12, flexShrink: 100_000 },
  label: { flexShrink: 1, textAlign: 'center' },
  disabled: { opacity: 0.45 },
  pressed: { opacity: 0.7 },
  row: { flexDirection: 'row', justifyContent: 'center', alignItems: 'center' },
  wrapping: { flexWrap: 'wrap' },
  apart: { justifyContent: 'space-between' },
});
