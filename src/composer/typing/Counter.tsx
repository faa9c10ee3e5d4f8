import { StyleSheet } from 'react-native';
import { Revealed } from '@/design/controls/Revealed';
import { Text } from '@/design/Text';

/** Shows near its end how much room a text has. A field that cut it there would lose the end of what is pasted. */
export function Counter({ length, limit }: { length: number; limit: number }) {
  if (length <= 0.8 * limit) return null;
  return (
    <Revealed key={length > limit ? 'over' : 'near'}>
      <Text size={12} tone={length > limit ? 'accent' : 'quiet'} style={styles.counter}>
        {`${length} / ${limit}`}
      </Text>
    </Revealed>
  );
}

const styles = StyleSheet.create({ counter: { textAlign: 'right' } });
