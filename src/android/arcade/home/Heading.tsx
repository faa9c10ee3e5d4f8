import { StyleSheet, View } from 'react-native';
import { useZuiTheme } from '@/design/theme';
import { Caption } from '../ui';

/** Names a part of the home, left in both languages like what stands below it, on a ground that hides the backdrop. */
export const Heading = ({ text }: { text: string }) => (
  <View style={[styles.ground, { backgroundColor: useZuiTheme().token('bg') }]}>
    <Caption text={text} />
  </View>
);

const styles = StyleSheet.create({
  ground: {
    alignSelf: 'flex-start',
    paddingHorizontal: 8,
    paddingVertical: 2,
    marginLeft: -8,
    borderRadius: 8,
  },
});
