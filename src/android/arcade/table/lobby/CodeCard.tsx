import { StyleSheet } from 'react-native';
import { Text } from '@/design/Text';
import { Caption, Card, useArcadeCopy } from '../../ui';

/** The code that others type to join, large enough to be read across a room. */
export function CodeCard({ code, note }: { code: string; note?: string }) {
  const { copy } = useArcadeCopy();
  return (
    <Card style={styles.card}>
      <Caption text={copy('Table code', 'كود الطاولة')} />
      <Text testID="table-code" size={30} weight="bold" tone="fg" style={styles.code}>
        {code}
      </Text>
      {!!note && <Caption text={note} />}
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: 2 },
  // The last letter is followed by its spacing too.
  code: { letterSpacing: 6, paddingLeft: 6 },
});
