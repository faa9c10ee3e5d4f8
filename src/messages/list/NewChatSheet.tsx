/*
 * Shows the friends in a sheet where they are ticked and then opened as one chat. It keeps no
 * state: the host holds the ticked ids and hears of each tap through `onToggle`. `onOpen` carries
 * no ids, because the host already has them.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { mediaUrl } from '@/core/mediaUrls';
import { Action } from '@/design/controls/Action';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Notice } from '@/design/controls/Notice';
import { ZuiSheet } from '@/design/controls/Sheet';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import type { MessageRecipient } from '../state/records';
import { CheckMark } from './CheckMark';

export interface NewChatSheetProps {
  visible: boolean;
  /** Missing until the server has answered. */
  recipients?: MessageRecipient[];
  /**
   * Its length sets the button: none disables it, one reads "Open conversation", two or more read
   * "Create group".
   */
  pickedIds: string[];
  /**
   * Holds back the button, so that the same chat is not asked for twice; ticks can still change.
   */
  busy: boolean;
  error: string | null;
  onToggle(userId: string): void;
  onOpen(): void;
  onDismiss(): void;
}

/**
 * `visible` and `onDismiss` travel on to the sheet in `sheet`. Missing recipients leave the list
 * blank, and an empty array brings the "No friends found." notice, so a slow answer does not look
 * like having no friends.
 */
export function NewChatSheet({
  recipients,
  pickedIds,
  busy,
  error,
  onToggle,
  onOpen,
  ...sheet
}: NewChatSheetProps) {
  const { copy } = useCopy();
  return (
    <ZuiSheet title="New chat" {...sheet}>
      <ScrollView style={styles.list}>
        {recipients?.map(({ id, name, username, avatarUrl }) => {
          const picked = pickedIds.includes(id);
          return (
            <Tap
              key={id}
              role="button"
              label={name}
              hint={username && `@${username}`}
              selected={picked}
              onPress={() => onToggle(id)}
              style={styles.person}
            >
              <ZuiAvatar name={name} imageUri={mediaUrl(avatarUrl)} metrics={{ size: 38 }} />
              <View style={styles.names}>
                <Text
                  size={15}
                  weight="semibold"
                  tone={picked ? 'accent' : 'fg'}
                  numberOfLines={1}
                  style={styles.name}
                >
                  {name}
                </Text>
                {!!username && (
                  <Text size={13} tone="quiet" numberOfLines={1}>
                    {`@${username}`}
                  </Text>
                )}
              </View>
              <CheckMark checked={picked} />
            </Tap>
          );
        })}
        {recipients?.length === 0 && <Notice message={copy('No friends found.', 'ما لقينا أصدقاء.')} />}
      </ScrollView>
      {error && <Notice message={error} />}
      <Action
        label={pickedIds.length > 1 ? 'Create group' : 'Open conversation'}
        disabled={pickedIds.length === 0 || busy}
        onPress={onOpen}
      />
    </ZuiSheet>
  );
}

/**
 * The least height of a friend's row and the unit of the list's limit: 7.5 × 52 = 390, which shows
 * seven rows and half of the eighth. Changing it moves both together.
 */
const ROW = 52;

const styles = StyleSheet.create({
  // Half a row tells that more friends follow.
  list: { flexGrow: 0, maxHeight: 7.5 * ROW, marginBottom: 12 },
  person: { minHeight: ROW, flexDirection: 'row', alignItems: 'center', gap: 12 },
  names: { flex: 1 },
  name: { textAlign: 'left' },
});
