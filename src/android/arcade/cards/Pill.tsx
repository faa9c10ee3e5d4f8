/*
 * Draws a rounded button with a label and, if given, a suit beside it. A colour fills it and puts
 * the label in ink; without one it takes the panel's look and the theme's text colour.
 */
import { StyleSheet } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { usePanel } from '../ui';
import type { SuitCode } from './faces';
import { Suit } from './Suit';

interface PillProps {
  label: string;
  /** A pip after the label. */
  suit?: SuitCode;
  /** The fill; without it the pill is plain. */
  color?: string;
  /** For a fill on which white cannot be read in every look. */
  ink?: string;
  small?: boolean;
  /**
   * Fades the pill to half and drops the pressed style, whose opacity of 0.75 would make it look
   * brighter under a finger.
   */
  disabled?: boolean;
  onPress(): void;
}

/** A call at a card table. */
export function Pill({ label, suit, color, ink = '#FFFFFF', small, disabled = false, onPress }: PillProps) {
  const { token } = useZuiTheme();
  // Fetched even when a colour replaces it, because hooks may not be called conditionally.
  const panel = usePanel();
  return (
    <Tap
      role="button"
      disabled={disabled}
      onPress={onPress}
      margin={small ? 6 : undefined}
      style={[
        styles.pill,
        small && styles.small,
        color ? { backgroundColor: color } : panel,
        disabled && styles.disabled,
      ]}
      pressedStyle={disabled ? undefined : styles.pressed}
    >
      <Text size={small ? 12 : 14} weight="bold" style={[styles.label, { color: color ? ink : token('fg') }]}>
        {label}
      </Text>
      {suit && <Suit suit={suit} size={14} color={ink} />}
    </Tap>
  );
}

/**
 * The radius of 21 is half the minimum height of 42, which rounds the ends fully; a small pill, 34
 * high, stays round with it.
 */
const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    flexShrink: 1,
    gap: 6,
    minWidth: 72,
    minHeight: 42,
    paddingHorizontal: 18,
    borderRadius: 21,
  },
  small: { minHeight: 34, paddingHorizontal: 12 },
  label: { flexShrink: 1, textAlign: 'center' },
  pressed: { opacity: 0.75 },
  disabled: { opacity: 0.5 },
});
