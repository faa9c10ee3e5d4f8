// What stands above the rows of the conversation list.
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { ThreadSummary } from '../state/records';
import { ROW_HEIGHT } from './ConversationRow';

interface SelectionBarProps {
  count: number;
  /**
   * Locks Delete but leaves Cancel pressable.
   */
  busy: boolean;
  onCancel(): void;
  onDelete(): void;
}

/**
 * Delete needs at least one chosen conversation and `busy` unset. Its colour follows the count
 * alone: with 3 chosen while busy it keeps the danger tone but takes no press. The count is a
 * polite live region, so a screen reader can speak a new number without cutting off its current
 * speech.
 */
export function SelectionBar({ count, busy, onCancel, onDelete }: SelectionBarProps) {
  const { copy } = useCopy();
  return (
    <View style={[styles.row, styles.spread]}>
      <Tap role="button" margin={12} onPress={onCancel}>
        <Text size={15} tone="quiet">
          {copy('Cancel', 'إلغاء')}
        </Text>
      </Tap>
      <Text size={15} weight="semibold" tone="fg" accessibilityLiveRegion="polite">
        {copy('{count} selected', 'تم تحديد {count}', { count })}
      </Text>
      <Tap role="button" margin={12} disabled={count === 0 || busy} onPress={onDelete}>
        <Text size={15} weight="semibold" tone={count > 0 ? 'danger-ink' : 'quiet'}>
          {copy('Delete', 'حذف')}
        </Text>
      </Tap>
    </View>
  );
}

/**
 * The names are joined with the separator of the chosen language, so requests from Ana and Sami
 * read “Ana, Sami” in English. An empty `requests` does not hide the row; whoever draws it has to
 * decide that.
 */
export function RequestsRow({ requests, onPress }: { requests: ThreadSummary[]; onPress(): void }) {
  const theme = useZuiTheme();
  const { copy } = useCopy();
  const names = requests.map(({ otherName }) => otherName).join(copy(', ', '، '));
  return (
    <Tap role="button" onPress={onPress} style={[styles.row, styles.folder]} pressedStyle={styles.pressed}>
      <View style={[styles.tile, { backgroundColor: theme.alpha('accent', 0.12) }]}>
        <Icon name="person-add-outline" size={20} color={theme.token('accent-ink')} />
      </View>
      <View style={styles.texts}>
        <Text size={14} weight="semibold" tone="fg">
          {copy('Requests', 'الطلبات')}
        </Text>
        <Text size={12} tone="quiet" numberOfLines={1} style={styles.names}>
          {names}
        </Text>
      </View>
      <Icon name="chevron-forward" size={16} color={theme.token('fg3')} />
    </Tap>
  );
}

/**
 * Bears the same title as `RequestsRow`; the chevron pointing back tells them apart.
 */
export function LeaveRequestsRow({ onPress }: { onPress(): void }) {
  const theme = useZuiTheme();
  const { copy } = useCopy();
  return (
    <Tap role="button" onPress={onPress} style={styles.row} pressedStyle={styles.pressed}>
      <Icon name="chevron-back" size={20} color={theme.token('fg')} />
      <Text size={15} weight="semibold" tone="fg">
        {copy('Requests', 'الطلبات')}
      </Text>
    </Tap>
  );
}

/**
 * `folder` follows `row` in the style array, so its `minHeight` wins over 44. `texts` lets its
 * children be as wide as their words, so `names` needs a cap: without it a long line could run
 * past the column.
 */
const styles = StyleSheet.create({
  row: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 16 },
  spread: { justifyContent: 'space-between' },
  folder: { minHeight: ROW_HEIGHT },
  pressed: { opacity: 0.7 },
  tile: { width: 42, height: 42, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, gap: 2, alignItems: 'flex-start' },
  names: { maxWidth: '100%' },
});
