import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { DockIcon, type DockTab } from '@/design/icons/DockIcon';
import { Notice } from '../controls/Notice';
import { useZuiTheme } from '../theme';

export interface EmptyProps {
  /** Already in the reader's language. */
  message: string;
  /** The drawing of the place that is still empty. */
  figure?: DockTab;
}

/** A page or list that has nothing to show yet: its words stand in the middle of the free height, under a drawing. */
export function Empty({ message, figure = 'timeline' }: EmptyProps) {
  const theme = useZuiTheme();
  const { height } = useWindowDimensions();
  return (
    <View style={[styles.middle, { minHeight: 0.55 * height }]}>
      <DockIcon tab={figure} size={72} ink={theme.token('fg3')} detail={theme.token('accent')} />
      <Notice message={message} />
    </View>
  );
}

const styles = StyleSheet.create({ middle: { alignItems: 'center', justifyContent: 'center' } });
