/*
 * Supplies the chips from which settings are picked. ChoiceChip draws one chip and reports a
 * press, and ChoiceGroup binds a set of them to one named field of the form. A pick is written to
 * the form's edits and not sent from here.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { well } from '@/design/controls/well';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { useMirror } from '../mirror';
import { Labelled } from './rows';
import type { SettingsForm } from './useSettingsForm';

/** Small things side by side, on as many lines as they need. */
export function Wrapped({ children }: { children: ReactNode }) {
  return <View style={[styles.wrapped, useMirror().row]}>{children}</View>;
}

interface ChoiceChipProps {
  label: string;
  selected: boolean;
  onPress(): void;
  disabled?: boolean;
  /**
   * Receives the ink of the label, so the icon changes color with it when the chip is selected.
   */
  icon?(color: string): ReactNode;
}

export function ChoiceChip({ label, selected, onPress, disabled, icon }: ChoiceChipProps) {
  const theme = useZuiTheme();
  const ink = theme.token(selected ? 'on-accent' : 'fg');
  // Comes after the well in the style list, so that its background and border win on a selected
  // chip.
  const filled = { backgroundColor: theme.token('accent'), borderColor: theme.token('accent') };
  return (
    <Tap
      role="button"
      selected={selected}
      disabled={disabled}
      onPress={onPress}
      style={[styles.chip, useMirror().row, well(theme), selected && filled]}
      pressedStyle={styles.pressed}
    >
      {icon?.(ink)}
      <Text translate size={14} weight="semibold" style={[styles.label, { color: ink }]}>
        {label}
      </Text>
    </Tap>
  );
}

interface ChoiceGroupProps {
  form: SettingsForm;
  name: string;
  label: string;
  stored?: string;
  options: readonly (readonly [value: string, label: string])[];
}

/** One of several, written among the page's edits. */
export function ChoiceGroup({ form, name, label, stored = '', options }: ChoiceGroupProps) {
  // An edit goes before the stored value, even an empty one, since `??` passes over only null and
  // undefined. With 'PC' stored and '' picked, the chip for '' is the selected one. With nothing
  // stored or edited, an option whose value is '' is selected from the start.
  return (
    <Labelled label={label}>
      <Wrapped>
        {options.map(([value, text]) => (
          <ChoiceChip
            key={value}
            label={text}
            selected={value === (form.edits[name] ?? stored)}
            disabled={form.busy}
            onPress={() => form.edit(name, value)}
          />
        ))}
      </Wrapped>
    </Labelled>
  );
}

/**
 * The full-width cap and the shrinking label work together: a long label is narrowed within its
 * chip instead of running past the edge.
 */
const styles = StyleSheet.create({
  wrapped: { flexWrap: 'wrap', gap: 8 },
  label: { flexShrink: 1 },
  chip: {
    maxWidth: '100%',
    minHeight: 40,
    paddingHorizontal: 14,
    borderRadius: 20,
    alignItems: 'center',
    gap: 6,
  },
  pressed: { opacity: 0.7 },
});
