/*
 * Draws small rounded buttons and the wrapping row that holds them. A chip keeps no state: its
 * caller says whether it is selected and hears of each press.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';

interface ChipProps {
  label: string;
  selected?: boolean;
  /** Keeps this colour on its edge, and shows its choice by a thicker one. Without it, the accent fills it. */
  edge?: string;
  /** Filled though it is no choice. */
  main?: boolean;
  disabled?: boolean;
  onPress(): void;
}

export function Chip({ label, selected, edge, main, disabled, onPress }: ChipProps) {
  const { token } = useZuiTheme();
  // `main` fills a chip whatever else is set; a selection fills it only when it has no `edge`. A
  // selected chip with an edge gets the `bg3` ground, a tick and the thicker border instead.
  const filled = main || (selected && !edge);
  const ground = filled ? 'accent' : selected ? 'bg3' : 'bg2';
  return (
    <Tap
      role="button"
      selected={selected}
      disabled={disabled}
      onPress={onPress}
      style={[
        styles.chip,
        { backgroundColor: token(ground), borderColor: edge ?? token(filled ? 'accent' : 'border') },
        selected && styles.selected,
        disabled && styles.disabled,
      ]}
    >
      {selected && !filled && <Icon name="checkmark" size={14} color={token('fg')} />}
      <Text style={styles.label} numberOfLines={1} size={13} weight="bold" tone={filled ? 'on-accent' : 'fg'}>
        {label}
      </Text>
    </Tap>
  );
}

export const Chips = ({ children }: { children: ReactNode }) => <View style={styles.chips}>{children}</View>;

/**
 * `selected` adds 1.5 of border and takes 1.5 of padding away: 2.5 + 10.5 is the 1 + 12 of a plain
 * chip, so the thicker edge does not shift the contents.
 */
const styles = StyleSheet.create({
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  chip: {
    minHeight: 36,
    maxWidth: '100%',
    paddingHorizontal: 12,
    borderRadius: 18,
    borderWidth: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 3,
  },
  label: { flexShrink: 1 },
  selected: { borderWidth: 2.5, paddingHorizontal: 10.5 },
  disabled: { opacity: 0.6 },
});
