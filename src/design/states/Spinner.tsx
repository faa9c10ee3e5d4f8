import { ActivityIndicator, type ActivityIndicatorProps } from 'react-native';
import { useInWords } from '@/platform/text/labelWords';
import { useZuiTheme } from '../theme';

/** Says that something runs; in the accent colour unless it is given another. */
export function Spinner({ color, ...props }: ActivityIndicatorProps) {
  const theme = useZuiTheme();
  return (
    <ActivityIndicator aria-label={useInWords('Loading')} color={color ?? theme.token('accent')} {...props} />
  );
}
