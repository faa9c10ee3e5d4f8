/*
 * A pill that shows the current choice and drops a menu of options below itself. It holds only
 * whether the menu is open; the label and the options come from the parent, which learns of a
 * choice through onPick and must pass a new label for the pill to change.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { DropDown, MenuRow } from '../DropDown';
import type { PickerOption } from './calendar';

export interface PickerPillProps {
  label: string;
  /**
   * The values serve as keys of the rows, so no two options may share one.
   */
  options: PickerOption[];
  onPick(value: number): void;
}

export function PickerPill({ label, options, onPick }: PickerPillProps) {
  const { token } = useZuiTheme();
  const [open, setOpen] = useState(false);
  /** Late in the year the months to choose from would lie out of sight, under those that have passed. */
  const first = Math.max(
    0,
    options.findIndex(({ disabled }) => !disabled),
  );
  // With twelve months and the first nine disabled, `first` is 9 and the menu opens at 9 / 12 =
  // 0.75. Where all are disabled, findIndex gives -1, which Math.max lifts to 0.
  return (
    <View>
      <Tap
        role="button"
        expanded={open}
        margin={4}
        onPress={() => setOpen(!open)}
        style={[styles.pill, { backgroundColor: token('bg2'), borderColor: token('border') }]}
      >
        <Text size={15} weight="semibold" tone="accent">
          {label}
        </Text>
        <Icon name="chevron-expand" size={14} color={token('accent-ink')} />
      </Tap>
      {open && (
        <DropDown openAt={first / options.length} style={styles.options}>
          {options.map(({ label, value, disabled }) => (
            <MenuRow
              key={value}
              size={16}
              label={label}
              disabled={disabled}
              onPress={() => {
                // Picking does not close the menu by itself, as no one outside can reach this
                // state.
                setOpen(false);
                onPick(value);
              }}
            />
          ))}
        </DropDown>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    minHeight: 36,
    paddingHorizontal: 12,
    borderRadius: 18,
    borderWidth: 1,
  },
  options: { top: 42, right: 0, minWidth: 150, maxHeight: 260 },
});
