/*
 * Draws a filled accent tick when checked, else a quiet empty circle; whoever renders it holds the
 * state.
 */
import { Icon } from '@/design/controls/Icon';
import { useZuiTheme } from '@/design/theme';

export function CheckMark({ checked }: { checked: boolean }) {
  const theme = useZuiTheme();
  return (
    <Icon
      name={checked ? 'checkmark-circle' : 'ellipse-outline'}
      size={22}
      color={theme.token(checked ? 'accent-ink' : 'fg3')}
    />
  );
}
