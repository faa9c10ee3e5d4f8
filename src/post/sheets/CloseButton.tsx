/*
 * Draws the round cross with which a sheet is closed, tinted from the current theme.
 */
import { StyleSheet } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';

/**
 * Only an icon is drawn, so the label carries the words. A caller with translated copy passes its
 * own in place of the English default.
 */
export function CloseButton({ label = 'Close', onPress }: { label?: string; onPress(): void }) {
  const { token, alpha } = useZuiTheme();
  return (
    <Tap
      role="button"
      label={label}
      onPress={onPress}
      margin={6}
      style={[styles.button, { backgroundColor: alpha('fg', 0.06) }]}
    >
      <Icon name="close" size={18} color={token('fg')} />
    </Tap>
  );
}

const styles = StyleSheet.create({
  button: { width: 32, height: 32, borderRadius: 16, alignItems: 'center', justifyContent: 'center' },
});
