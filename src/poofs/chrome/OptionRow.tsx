import { StyleSheet } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';

interface OptionRowProps {
  label: string;
  /** Says whether this is the chosen one, where one of several stays chosen. */
  checked?: boolean;
  onPress(): void;
}

/** A line of a sheet that is answered by one tap. */
export function OptionRow({ label, checked, onPress }: OptionRowProps) {
  const theme = useZuiTheme();
  return (
    <Tap
      role={checked === undefined ? 'button' : 'radio'}
      checked={checked}
      onPress={onPress}
      style={[styles.row, { borderColor: theme.token('border') }]}
      pressedStyle={styles.pressed}
    >
      <Text size={15} tone="fg">
        {label}
      </Text>
      {checked && <Icon name="checkmark" size={18} color={theme.token('accent-ink')} />}
    </Tap>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 12,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  pressed: { opacity: 0.6 },
});
