import { type ReactNode, useRef } from 'react';
import { ScrollView, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme, zuiShadow } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Popup } from '@/platform/window/Popup';

/**
 * The style of a row that holds pills. It lies above the rows that follow, and reaches over them without taking their
 * room or their touches: Android scrolls no list that sticks out of its parent.
 */
export const aboveRows = (reach: number) =>
  StyleSheet.create({
    row: { zIndex: 1, paddingBottom: reach, marginBottom: -reach, pointerEvents: 'box-none' },
  }).row;

export interface DropDownProps {
  /** The back button closes it, too. */
  onClose?(): void;
  /** How many of its rows lie above the place where it opens, as a share of them all. */
  openAt?: number;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
}

export const ROW_HEIGHT = 44;

/** The panel under a pill. */
export function DropDown({ onClose, openAt = 0, style, children }: DropDownProps) {
  const { token } = useZuiTheme();
  const list = useRef<ScrollView>(null);
  return (
    <Popup
      role="menu"
      onClose={onClose}
      style={[
        styles.panel,
        { backgroundColor: token('bg2'), borderColor: token('border') },
        zuiShadow('rgba(0, 0, 0, 0.22)', 6, 24),
        style,
      ]}
    >
      <ScrollView
        ref={list}
        nestedScrollEnabled
        contentContainerStyle={styles.rows}
        onContentSizeChange={(_width, height) =>
          openAt > 0 && list.current?.scrollTo({ y: openAt * height, animated: false })
        }
      >
        {children}
      </ScrollView>
    </Popup>
  );
}

export interface MenuRowProps {
  label: string;
  onPress(): void;
  selected?: boolean;
  disabled?: boolean;
  size?: number;
}

export function MenuRow({ label, onPress, selected, disabled, size = 15 }: MenuRowProps) {
  const { token } = useZuiTheme();
  return (
    <Tap
      role="menuitem"
      selected={selected}
      disabled={disabled}
      onPress={onPress}
      style={[styles.row, disabled && styles.disabled]}
      pressedStyle={styles.pressed}
    >
      <Text size={size} tone="fg" numberOfLines={1}>
        {label}
      </Text>
      {selected && <Icon name="checkmark" size={18} color={token('accent-ink')} />}
    </Tap>
  );
}

const styles = StyleSheet.create({
  panel: { position: 'absolute', borderRadius: 16, borderWidth: 1 },
  rows: { paddingVertical: 4 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    minHeight: ROW_HEIGHT,
    paddingHorizontal: 14,
    // The panel would cut the mark of the focused row at its sides.
    outlineOffset: -2,
  },
  disabled: { opacity: 0.35 },
  pressed: { opacity: 0.6 },
});
