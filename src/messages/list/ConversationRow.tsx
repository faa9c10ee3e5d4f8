/*
 * Lays out one conversation as a row: an optional tick, the avatar, the name and age above the
 * message preview, then the badges. It keeps no state of its own. The thread, the clock and the
 * flags come in as props, and the part that DmPreview needs is handed on to it unchanged. Taps and
 * drags belong to the wrapper around the row.
 */
import { StyleSheet, View } from 'react-native';
import { mediaUrl } from '@/core/mediaUrls';
import { ageLabel } from '@/core/time/age';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { CheckMark } from './CheckMark';
import { DmPreview, type DmPreviewProps } from './DmPreview';
import { PING_GREEN } from './pings';

/**
 * Both the least height in the row's style and the estimate that the list works with, so the two
 * stay in step. Larger text may still make a row taller.
 */
export const ROW_HEIGHT = 66;

export interface ConversationRowProps extends DmPreviewProps {
  /** The time that the age is measured against. */
  now: number;
  /** Left out while nothing is being selected. */
  selected?: boolean;
  /**
   * Shows the green tick; the pane sets it for the row whose id equals its `pingedId`.
   */
  pinged: boolean;
}

/**
 * `selected` has three states, hence the test against undefined: undefined draws no tick at all,
 * false an empty circle, true a filled one.
 */
export function ConversationRow({ now, selected, pinged, ...preview }: ConversationRowProps) {
  const theme = useZuiTheme();
  // A request shows no unread badge, whatever its count.
  const { otherName, otherAvatarUrl, lastMessageAt, pinned, unreadCount, isRequest } = preview.thread;
  return (
    <View style={styles.row}>
      {selected !== undefined && <CheckMark checked={selected} />}
      <ZuiAvatar silent name={otherName} imageUri={mediaUrl(otherAvatarUrl)} metrics={{ size: 42 }} />
      <View style={styles.texts}>
        <View style={styles.title}>
          <Text size={14} weight="semibold" tone="fg" numberOfLines={1} style={styles.name}>
            {otherName}
          </Text>
          <Text size={12} tone="quiet">
            {ageLabel(Date.parse(lastMessageAt), now)}
          </Text>
        </View>
        <DmPreview {...preview} />
      </View>
      {pinged && <Pill color={PING_GREEN} ink="#FFFFFF" text="✓" />}
      {pinned && <Icon name="pin" size={14} color={theme.token('fg3')} />}
      {unreadCount > 0 && !isRequest && (
        <Pill color={theme.token('accent')} ink={theme.token('on-accent')} text={String(unreadCount)} />
      )}
    </View>
  );
}

const Pill = ({ color, ink, text }: { color: string; ink: string; text: string }) => (
  <View style={[styles.pill, { backgroundColor: color }]}>
    <Text size={11} weight="bold" style={{ color: ink }}>
      {text}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  row: { minHeight: ROW_HEIGHT, flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 16 },
  texts: { flex: 1, gap: 2 },
  title: { flexDirection: 'row', alignItems: 'baseline', gap: 8 },
  name: { flexShrink: 1 },
  pill: {
    minWidth: 20,
    minHeight: 20,
    borderRadius: 10,
    paddingHorizontal: 6,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
