/*
 * Draws the foot of the reaction picker: comment at one end, edit and delete at the other, share
 * to timeline in the middle. The rights are worked out from the row and the signed-in user, then
 * narrowed by the feature flags, and an entry without its right is not drawn. Comment, edit and
 * share close the picker before they go on, while delete closes it only once the post is gone.
 * Editing without a handler, and sharing that the server does not do itself, lead to the post's
 * own screen with a query that says what to do there.
 */
import { useRouter } from 'expo-router';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { usePlayer } from '@/core/audio/playback';
import { useFeatureFlags } from '@/core/data/features';
import { forgetAnswer } from '@/core/data/remoteSource';
import { failureMessage } from '@/core/failure';
import { useSession } from '@/core/session';
import { alert } from '@/design/controls/alert';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { CommentIcon, DeleteIcon, EditIcon, RepostIcon } from '@/messages/cards/icons';
import { Tap } from '@/platform/touch/tap';
import type { FeedRow } from '../feedRow';
import { deletePost } from '../marks/marks';
import { postPath } from '../post';
import { offeredRights, postRights } from '../postRights';
import { askInstantShare, rezembesOnServer, rezembOnServer } from '../repost';
import { askWhatToDelete } from './askWhatToDelete';

export interface PostMenuProps {
  row: FeedRow;
  onClose(): void;
  onOpen(postId: string): void;
  /** Without it there is no way to delete. */
  onDeleted?(): void;
  /** Without it the post's own screen opens for editing. */
  onEdit?(): void;
}

/** What the reader can do with a post, as the foot of its reaction picker. */
export function PostMenu({ row, onClose, onOpen, onDeleted, onEdit }: PostMenuProps) {
  const theme = useZuiTheme();
  const { copy } = useCopy();
  const router = useRouter();
  const { userId } = useSession();
  const player = usePlayer();
  // No post is passed on here, so the row stands in for it. With an empty set of flags the menu
  // can still offer edit, which only an explicit false takes away, but not share, which needs an
  // explicit true.
  const may = offeredRights(postRights(row, userId), useFeatureFlags());

  function openPost(query: string) {
    // Its words may have been changed on another device: what the app remembers would be saved again, or go out on a card.
    forgetAnswer(postPath(row.id));
    // The id is encoded so that a slash in it stays within one path segment: a/b becomes
    // /post/a%2Fb.
    router.push(`/post/${encodeURIComponent(row.id)}?${query}`);
  }

  async function remove() {
    const what = await askWhatToDelete(row, 'This cannot be undone.');
    // Cancel answers null, and the picker then stays open as it was.
    if (!what) return;
    try {
      await deletePost(row.id, what === 'thread');
    } catch (error) {
      alert('Could not delete the post', failureMessage(error, 'Try again.'));
      // After a failure the picker stays open, so delete can be tapped again, and the host is not
      // told of a deletion.
      return;
    }
    // Its voice note or song would play on, with nothing left to stop it by.
    player.stop();
    onClose();
    onDeleted?.();
  }

  const shareToTimeline = () => {
    onClose();
    // The posting pill tells how this went, and a failed request is caught inside, so the promise
    // can be left alone.
    if (rezembesOnServer(row, userId)) return void rezembOnServer(row.id, copy);
    // Noted before the push, so that isInstantShareAsked already says yes for this post when its
    // screen draws.
    askInstantShare(row.id);
    openPost('share=timeline');
  };

  return (
    <View style={styles.row}>
      <Entry
        label={copy('Comment', 'تعليق')}
        disabled={row.commentsDisabled}
        onPress={() => {
          onClose();
          onOpen(row.id);
        }}
      >
        <CommentIcon color={theme.token('accent-ink')} />
        {row.commentCount > 0 && (
          <Text size={12} weight="semibold" tone="accent">{`${row.commentCount}`}</Text>
        )}
      </Entry>
      <View style={styles.end}>
        {may.edit && (
          <Entry
            label={copy('Edit post', 'تعديل')}
            onPress={() => {
              onClose();
              if (onEdit) onEdit();
              else openPost('edit=1');
            }}
          >
            <EditIcon color={theme.token('fg2')} />
          </Entry>
        )}
        {may.remove && onDeleted && (
          <Entry label={copy('Delete post', 'حذف')} onPress={remove}>
            <DeleteIcon color="#ef4444" />
          </Entry>
        )}
      </View>
      {may.shareToTimeline && (
        <View style={styles.centre} pointerEvents="box-none">
          <Entry label={copy('Share to timeline', 'ريزمب')} onPress={shareToTimeline}>
            <RepostIcon color={theme.token('fg2')} size={19} />
          </Entry>
        </View>
      )}
    </View>
  );
}

interface EntryProps {
  label: string;
  disabled?: boolean;
  onPress(): void;
  children: ReactNode;
}

const Entry = ({ label, disabled = false, onPress, children }: EntryProps) => (
  <Tap
    role="button"
    label={label}
    disabled={disabled}
    onPress={onPress}
    style={[styles.entry, disabled && styles.disabled]}
    pressedStyle={styles.pressed}
  >
    {children}
  </Tap>
);

/**
 * The middle entry lies in a layer over the whole row, so it stays centred whatever the two ends
 * hold. That layer takes no touches itself, or it would cover the entries at both ends.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', minHeight: 30 },
  end: { flexDirection: 'row' },
  centre: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  disabled: { opacity: 0.35 },
  pressed: { opacity: 0.6 },
  entry: {
    minWidth: 30,
    height: 30,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 3,
  },
});
