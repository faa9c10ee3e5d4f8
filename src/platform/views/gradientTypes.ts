import type { ViewProps } from 'react-native';

export interface GradientProps extends ViewProps {
  /** Two or more. */
  colors: readonly string[];
  /** Where each colour stands, from 0 to 1; evenly spaced without it. */
  stops?: readonly number[];
  /** "diagonal" runs from the top left corner to the bottom right one. */
  direction?: 'down' | 'right' | 'diagonal';
}
