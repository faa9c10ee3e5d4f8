import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { Countdown } from '../../ui';

interface StatusProps {
  text: string;
  /** When the turn runs out, on the server's clock. */
  deadline?: number | null;
}

export const Status = ({ text, deadline }: StatusProps) => (
  <View style={styles.row}>
    <Text aria-live="polite" size={18} weight="bold" tone="fg" style={styles.text}>
      {text}
    </Text>
    {!!deadline && <Countdown deadline={deadline} size={14} />}
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 6 },
  text: { flexShrink: 1, textAlign: 'center' },
});
