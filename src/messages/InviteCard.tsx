/*
 * Draws an arcade invitation from the room id alone. Nothing is asked of the server, so the
 * wording stays the same whatever has become of the table, and a tap pushes the table's route with
 * `roomId` as its `id` parameter.
 */
import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';

/** An invitation to an arcade table. */
export function InviteCard({ roomId }: { roomId: string }) {
  const { token } = useZuiTheme();
  const { copy } = useCopy();
  // Both words serve twice: joined by a space they are the spoken label, and with a dot between
  // them the heading.
  const title = copy('Zemb Arcade', 'أركيد زمب');
  const table = copy('Table', 'طاولة');
  return (
    <Tap
      role="button"
      label={`${title} ${table}`}
      onPress={() => router.push({ pathname: '/arcade/table/[id]', params: { id: roomId } })}
      style={[styles.card, { backgroundColor: token('bg2'), borderColor: token('accent') }]}
    >
      <Text numberOfLines={1} size={12} weight="bold" tone="fg">
        {`${title} · ${table}`}
      </Text>
      <View style={styles.line}>
        <Text numberOfLines={1} size={12} weight="semibold" tone="fg2" style={styles.rest}>
          {copy('Tap to open the table', 'اضغط تفتح الطاولة')}
        </Text>
        <Text size={13} weight="bold" tone="accent">
          {copy('Open', 'افتح')}
        </Text>
      </View>
    </Tap>
  );
}

/**
 * `rest` takes the width that is left, which keeps the action word at the end of its row.
 */
const styles = StyleSheet.create({
  card: { minWidth: 240, borderRadius: 16, borderWidth: 1, padding: 12, gap: 6 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  rest: { flex: 1 },
});
