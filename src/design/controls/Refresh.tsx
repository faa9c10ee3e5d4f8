import type { RefreshControlProps } from 'react-native';
import { RefreshControl } from '@/platform/touch/refreshControl';
import { useZuiTheme } from '../theme';

/** Pull to refresh in the reader's colours: `<ScrollView refreshControl={<Refresh … />}>`, or any list's. */
export function Refresh(props: RefreshControlProps) {
  const theme = useZuiTheme();
  return (
    <RefreshControl
      colors={[theme.token('accent')]}
      progressBackgroundColor={theme.token('bg2')}
      {...props}
    />
  );
}
