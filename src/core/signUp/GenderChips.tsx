/*
 * Draws the two choices as a radio group and reports the one that is pressed. The choice itself
 * stays with the caller, so a chip changes its look only when a new `value` comes back.
 */
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { Gender } from './signUp';

const CHOICES = [
  { value: 'male', label: 'Male' },
  { value: 'female', label: 'Female' },
] as const;

export function GenderChips(props: {
  /**
   * Empty means no choice yet, and neither chip is marked. `onChange` never gives an empty value,
   * so a choice can be changed but not taken back.
   */
  value: Gender | '';
  onChange: (value: Gender) => void;
  disabled: boolean;
}) {
  const { value, onChange, disabled } = props;
  const { token } = useZuiTheme();
  return (
    <View role="radiogroup" aria-label="Gender" style={styles.row}>
      {CHOICES.map((choice) => {
        const chosen = choice.value === value;
        return (
          <Tap
            key={choice.value}
            role="radio"
            checked={chosen}
            disabled={disabled}
            onPress={() => onChange(choice.value)}
            style={[
              styles.chip,
              { backgroundColor: token('bg2'), borderColor: token(chosen ? 'accent-ink' : 'border') },
            ]}
          >
            <Text translate size={15} weight={chosen ? 'bold' : 'regular'} tone="fg">
              {choice.label}
            </Text>
          </Tap>
        );
      })}
    </View>
  );
}

/**
 * The chips share the row equally. A radius of 24 is half the least height of 48, which makes the
 * ends round. The border keeps its width and changes only its colour, so choosing does not shift
 * the frame.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 10 },
  chip: {
    flex: 1,
    minHeight: 48,
    borderRadius: 24,
    borderWidth: 1.5,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
