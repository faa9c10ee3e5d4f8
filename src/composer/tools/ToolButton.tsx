/*
 * Draws a round 38-point tap target that shows an icon, its children or both over an
 * accent-coloured fill. Tap receives the remaining props unchanged, and the look follows from
 * `selected`, `disabled` and `tint`, so the button keeps no state of its own.
 */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Icon, type IconName } from '@/design/controls/Icon';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { TapProps } from '@/platform/touch/tapTypes';

type ButtonTap = Pick<TapProps, 'label' | 'disabled' | 'selected' | 'keepsCursor' | 'onPress'>;

export interface ToolButtonProps extends ButtonTap {
  icon?: IconName;
  /** How strongly the accent fills it, for a button whose look tells something else than being chosen. */
  tint?: number;
  children?: ReactNode;
}

export const SELECTED_TINT = 0.16;

export function ToolButton({ icon, tint, children, ...tap }: ToolButtonProps) {
  const theme = useZuiTheme();
  // An explicit tint wins even when it is 0, because ?? falls through only on null or undefined.
  // Without one, a selected button gets 0.16 and any other gets 0.
  const backgroundColor = theme.alpha('accent', tint ?? (tap.selected ? SELECTED_TINT : 0));
  return (
    <Tap
      role="button"
      {...tap}
      style={[styles.button, { backgroundColor }, tap.disabled && styles.faded]}
      pressedStyle={styles.faded}
    >
      {icon && <Icon name={icon} size={21} color={theme.token(tap.selected ? 'accent-ink' : 'fg2')} />}
      {children}
    </Tap>
  );
}

const styles = StyleSheet.create({
  button: { width: 38, height: 38, borderRadius: 19, alignItems: 'center', justifyContent: 'center' },
  faded: { opacity: 0.5 },
});
