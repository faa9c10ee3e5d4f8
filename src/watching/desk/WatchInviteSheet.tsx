/*
 * A sheet that lists the people who can be messaged, each with a button that sends them an invite
 * to one title. The list is fetched when the sheet mounts. A press runs one send through the
 * messaging layer, and its outcome is kept by recipient id, so that each row can tell whether it
 * is sending, has failed or is done. While a send is running all buttons are disabled. The record
 * of who was invited lasts only as long as the sheet is open.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAction } from '@/core/action';
import { playDmSent } from '@/core/audio/sounds';
import { useRemote } from '@/core/data/remote';
import { mediaUrl, ORIGIN } from '@/core/mediaUrls';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Cover } from '@/design/controls/Cover';
import { Icon } from '@/design/controls/Icon';
import { Loading } from '@/design/controls/Loading';
import { SheetHead } from '@/design/controls/Sheet';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { roomContent } from '@/messages/state/content';
import { useReach } from '@/messages/state/reach';
import type { ConversationList, MessageRecipient } from '@/messages/state/records';
import { Tap } from '@/platform/touch/tap';
import { inviteText, type WatchInviteItem } from './calendar';

/** Invites friends to a release, each by an encrypted message like any other. */
export function WatchInviteSheet({ item, onClose }: { item: WatchInviteItem | null; onClose(): void }) {
  // Without an item nothing is mounted. The key gives each title a fresh sheet, so the "Sent"
  // marks of one never show on another; the kind is part of it because a film and a show may have
  // the same id.
  return item && <InviteSheet key={`${item.kind}-${item.id}`} item={item} onClose={onClose} />;
}

/**
 * `busy` and `error` belong to the action as a whole and name nobody. Together with `latest` they
 * can be pinned to one row.
 */
function useInvitations(item: WatchInviteItem, onClose: () => void) {
  const reach = useReach(onClose);
  const { busy, error, run } = useAction();
  const [latest, setLatest] = useState<string | null>(null);
  // Ids of those whose invite went out. They are only ever added to.
  const [invited, setInvited] = useState<string[]>([]);
  const invite = ({ id: userId, name }: MessageRecipient) =>
    run(
      async () => {
        // Comes before the wait, so that the row shows its progress at once and an error that
        // follows lands on the same person.
        setLatest(userId);
        // The text ends in a link made from the site, the kind and the id, as in "/show/42". A
        // falsy result ends the attempt quietly: no sound, no "Sent" mark and no error, and the
        // button can be pressed again. A throw takes the other way, to the fallback message.
        if (!(await reach({ userIds: [userId], name }, roomContent(inviteText(item, ORIGIN))))) return;
        playDmSent('text');
        // Builds on the held list rather than on `invited`, which this closure saw before the wait
        // and which may be out of date.
        setInvited((held) => [...held, userId]);
      },
      { fallback: 'Could not send invite.' },
    );
  return { latest, busy, invited, error, invite };
}

function InviteSheet({ item, onClose }: { item: WatchInviteItem; onClose(): void }) {
  const { token } = useZuiTheme();
  const insets = useSafeAreaInsets();
  const { height } = useWindowDimensions();
  // `recipients` may be absent even when data has come; the sheet then has its head and no rows.
  const { data, loading } = useRemote<ConversationList>('/api/mobile/messages');
  // Called here rather than in the rows, so that one send at a time holds for the whole list.
  const { latest, busy, invited, error, invite } = useInvitations(item, onClose);
  return (
    <Cover
      form="sheet"
      label="Watch tonight?"
      beside="Dismiss"
      dim={0.45}
      onClose={onClose}
      style={[
        styles.sheet,
        { maxHeight: 0.75 * height, backgroundColor: token('bg'), borderColor: token('border') },
      ]}
    >
      <SheetHead onDismiss={onClose} style={styles.head}>
        <View style={[styles.handle, { backgroundColor: token('bg4') }]} />
        <View style={styles.row}>
          <View style={styles.texts}>
            <Text role="heading" size={12} weight="bold" tone="accent">
              Watch tonight?
            </Text>
            <Text size={18} weight="bold" tone="fg">
              {item.title}
            </Text>
            {!!item.subtitle && (
              <Text size={12.5} tone="quiet">
                {item.subtitle}
              </Text>
            )}
          </View>
          <Tap role="button" label="Close" margin={8} onPress={onClose}>
            <Icon name="close" size={24} color={token('fg2')} />
          </Tap>
        </View>
      </SheetHead>
      <ScrollView contentContainerStyle={[styles.content, { paddingBottom: 20 + insets.bottom }]}>
        {loading && <Loading kind="inline" />}
        {data?.recipients?.map((recipient) => (
          <RecipientRow
            key={recipient.id}
            recipient={recipient}
            isInvited={invited.includes(recipient.id)}
            busy={busy}
            isSending={busy && latest === recipient.id}
            // Above the list it would put somebody else under the finger that tries again.
            failure={latest === recipient.id ? error : null}
            onInvite={() => invite(recipient)}
          />
        ))}
      </ScrollView>
    </Cover>
  );
}

interface RecipientRowProps {
  recipient: MessageRecipient;
  /**
   * Keeps the button disabled for good, so nobody is invited twice from the same sheet.
   */
  isInvited: boolean;
  /**
   * True for every row during a send, whoever it goes to, whereas `isSending` is true only for the
   * row that was pressed and turns its label into "…".
   */
  busy: boolean;
  isSending: boolean;
  /**
   * Takes the place of the username while it is set, so the row keeps its two lines. A send to
   * somebody else moves `latest` on and brings the username back.
   */
  failure: string | null;
  onInvite(): void;
}

function RecipientRow({ recipient, isInvited, busy, isSending, failure, onInvite }: RecipientRowProps) {
  const { token } = useZuiTheme();
  const { name, username, avatarUrl } = recipient;
  return (
    <View role="group" aria-label={name} style={styles.row}>
      <ZuiAvatar name={name} imageUri={mediaUrl(avatarUrl)} metrics={{ size: 38 }} />
      <View style={styles.texts}>
        <Text size={14} weight="bold" tone="fg" numberOfLines={1}>
          {name}
        </Text>
        {failure ? (
          <Text aria-live="polite" size={12} tone="danger-ink">
            {failure}
          </Text>
        ) : (
          !!username && <Text size={12} tone="quiet">{`@${username}`}</Text>
        )}
      </View>
      <Tap
        role="button"
        margin={5}
        disabled={isInvited || busy}
        onPress={onInvite}
        style={[styles.button, { backgroundColor: token(isInvited ? 'bg2' : 'accent') }]}
      >
        <Text size={13} weight="bold" tone={isInvited ? 'quiet' : 'on-accent'}>
          {isInvited ? 'Sent ✓' : isSending ? '…' : 'Invite'}
        </Text>
      </Tap>
    </View>
  );
}

/**
 * The button's minimum width keeps it from shrinking when "Invite" gives way to "…", and `texts`
 * takes the rest of the row.
 */
const styles = StyleSheet.create({
  sheet: {
    borderTopLeftRadius: 24,
    borderTopRightRadius: 24,
    borderTopWidth: 1,
  },
  handle: { alignSelf: 'center', width: 38, height: 4, borderRadius: 2, marginTop: 8, marginBottom: 12 },
  head: { paddingHorizontal: 20, paddingBottom: 14 },
  content: { gap: 14, paddingHorizontal: 20 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, alignItems: 'flex-start' },
  button: {
    minWidth: 76,
    minHeight: 34,
    paddingHorizontal: 14,
    borderRadius: 17,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
