/*
 * Draws the removals it is given as a read-only card: a note on who sees the log, then one row of
 * name and time per entry, in the order of the array. Nothing is fetched or sorted here, and an
 * empty array gets a line of text instead of rows.
 */
import { StyleSheet, View } from 'react-native';
import { dateLocale, formatDate, MOMENT } from '@/core/time/dates';
import { useCopy } from '@/design/copy';
import type { FriendshipRemoval } from '../accountSettings';
import { Line, Note, SettingsCard } from '../form/rows';
import { useMirror } from '../mirror';

/**
 * The zone is fixed, whatever the device is set to. Riyadh is three hours ahead of UTC, so 21:30
 * UTC falls at 00:30 on the next day.
 */
const IN_RIYADH = { ...MOMENT, timeZone: 'Asia/Riyadh' };

export function FriendshipRemovalLog({ removals }: { removals: FriendshipRemoval[] }) {
  const { ar, copy } = useCopy();
  const { row } = useMirror();
  return (
    <SettingsCard title={copy('Friendship removals', 'إزالة الأصدقاء')}>
      <Note>
        {copy(
          'Only you can see this log of who removed you and when.',
          'سجل خاص فيك. يبين لك مين شالك من الأصدقاء ومتى.',
        )}
      </Note>
      {removals.map(({ id, name, at }) => (
        <View key={id} style={[styles.removal, row]}>
          <Line style={styles.name}>{name}</Line>
          <Note>{formatDate(at, dateLocale(ar), IN_RIYADH)}</Note>
        </View>
      ))}
      {removals.length === 0 && <Line>{copy('No removals recorded.', 'ما فيه شي في السجل للحين.')}</Line>}
    </SettingsCard>
  );
}

const styles = StyleSheet.create({
  removal: { alignItems: 'center', gap: 12 },
  name: { flex: 1 },
});
