import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { Tap } from '@/platform/touch/tap';
import { Text } from '../Text';
import { useZuiTheme } from '../theme';

export interface ActionProps {
  /** English, looked up in the text catalogue. */
  label: string;
  onPress: () => unknown;
  disabled?: boolean;
  /** The secondary look. */
  quiet?: boolean;
  /** Of a button that is one choice among several. */
  selected?: boolean;
}

/** The pill-shaped button. */
export function Action({ label, onPress, disabled = false, quiet = false, selected }: ActionProps) {
  const theme = useZuiTheme();
  const fill: StyleProp<ViewStyle> = quiet
    ? { backgroundColor: theme.token('bg2'), borderWidth: 1, borderColor: theme.token('border') }
    : { backgroundColor: theme.token('accent') };
  return (
    <Tap
      role="button"
      disabled={disabled}
      selected={selected}
      onPress={onPress}
      style={[styles.pill, fill, disabled && styles.disabled]}
      pressedStyle={styles.pressed}
    >
      <Text translate size={15} weight="semibold" tone={quiet ? 'fg' : 'on-accent'} style={styles.label}>
        {label}
      </Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  pill: {
    minHeight: 44,
    paddingHorizontal: 20,
    paddingVertical: 8,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
  },
  disabled: { opacity: 0.45 },
  pressed: { opacity: 0.75 },
  // Else a browser lets one long word stick out on both sides.
  label: { textAlign: 'center', maxWidth: '100%' },
});
