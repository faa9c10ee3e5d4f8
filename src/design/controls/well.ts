import type { ViewStyle } from 'react-native';
import type { ZuiTheme } from '@/design/theme';

/** The ground of a picker's fields and tiles. It needs its line: in light looks it is as white as the sheet. */
export const well = (theme: ZuiTheme) =>
  ({
    backgroundColor: theme.token('bg3'),
    borderWidth: 1,
    borderColor: theme.token('border'),
  }) satisfies ViewStyle;
