import type { ViewStyle } from 'react-native';
import type { ZuiTheme } from '../theme';

/** The ground of fields, chips and tiles. It needs its line: in light looks it is as white as the card around it. */
export const well = (theme: ZuiTheme) =>
  ({
    backgroundColor: theme.token('bg3'),
    borderWidth: 1,
    borderColor: theme.token('border'),
  }) satisfies ViewStyle;
